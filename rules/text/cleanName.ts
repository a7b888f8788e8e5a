/** Emoji with the characters that they are made of beside their pictures. */
const EMOJI = String.raw`\p{Extended_Pictographic}\ufe0f|\ufe0f(?=\u20e3)|\u{1f3f4}[\u{e0020}-\u{e007f}]+`;
/** Scripts such as Persian and Hindi part and join letters by unseen characters, and emoji are joined by them. */
const JOINED = String.raw`(?!\p{Script=Latin})[\p{L}\p{M}\p{Extended_Pictographic}\p{Emoji_Modifier}]`;
const NEEDED = String.raw`${EMOJI}|(?<=${JOINED})[\u200c\u200d](?=${JOINED})`;
const NEEDED_OR_UNSEEN = new RegExp(String.raw`(${NEEDED})|\p{Default_Ignorable_Code_Point}`, 'gu');

/** Whether there is nothing to see in a text. */
export const isBlank = (text: string): boolean => !/[^\s\u2800\p{Default_Ignorable_Code_Point}]/u.test(text);

/**
 * The name of a file, a person or a place without characters that nobody sees: with them it could look exactly like
 * another one, or turn round how it and the words behind it are written. Nothing is left of one that shows nothing.
 */
export const cleanName = (name: string): string =>
  isBlank(name) ? '' : name.replace(NEEDED_OR_UNSEEN, '$1').trim();
