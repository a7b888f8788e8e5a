const ELEMENT = String.raw`(?:\p{Extended_Pictographic}\ufe0f?\p{Emoji_Modifier}?|\p{Regional_Indicator}{2})`;

/** Matches one visible emoji, however many characters it is made of. */
export const EMOJI = String.raw`${ELEMENT}(?:\u200d${ELEMENT})*`;

const WHOLE = new RegExp(String.raw`^(?:${EMOJI}|[#*\d]\ufe0f?\u20e3|\u{1f3f4}[\u{e0020}-\u{e007f}]+)$`, 'u');

/** True if a text is one emoji and nothing else. Keycaps and the flags of regions count, too. */
export const isEmoji = (text: string): boolean => WHOLE.test(text);
