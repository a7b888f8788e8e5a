/** Emoji that contain invisible characters. */
const EMOJI = String.raw`\p{Extended_Pictographic}\ufe0f|\ufe0f(?=\u20e3)|\u{1f3f4}[\u{e0020}-\u{e007f}]+`;
/** Persian, Hindi and other scripts use invisible characters to separate and join letters. Emoji use them to join parts. */
const JOINED = String.raw`(?!\p{Script=Latin})[\p{L}\p{M}\p{Extended_Pictographic}\p{Emoji_Modifier}]`;
const NEEDED = String.raw`${EMOJI}|(?<=${JOINED})[\u200c\u200d](?=${JOINED})`;
const NEEDED_OR_UNSEEN = new RegExp(String.raw`(${NEEDED})|\p{Default_Ignorable_Code_Point}`, 'gu');

/** True if a text has no visible characters. */
export const isBlank = (text: string): boolean => !/[^\s\u2800\p{Default_Ignorable_Code_Point}]/u.test(text);

/**
 * Removes invisible characters from the name of a file, a person or a place. They can make a name look exactly like another
 * one, or reverse its text and the words after it. Returns an empty string if nothing visible is left.
 */
export const cleanName = (name: string): string =>
  isBlank(name) ? '' : name.replace(NEEDED_OR_UNSEEN, '$1').trim();
