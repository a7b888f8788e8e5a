const ELEMENT = String.raw`(?:\p{Extended_Pictographic}\ufe0f?\p{Emoji_Modifier}?|\p{Regional_Indicator}{2})`;

/** The pattern of one emoji as it is seen, however many characters it is made of. */
export const EMOJI = String.raw`${ELEMENT}(?:\u200d${ELEMENT})*`;

const WHOLE = new RegExp(String.raw`^(?:${EMOJI}|[#*\d]\ufe0f?\u20e3|\u{1f3f4}[\u{e0020}-\u{e007f}]+)$`, 'u');

/** Whether a text is one emoji and nothing else, keys and the flags of regions among them. */
export const isEmoji = (text: string): boolean => WHOLE.test(text);
