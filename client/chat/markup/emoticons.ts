/** What people type for a face, and the emoji that stands for it. */
export const EMOTICONS: Readonly<Record<string, string>> = {
  '<3': '❤️',
  '</3': '💔',
  ':D': '😃',
  ':-D': '😃',
  ":')": '🥲',
  ":'(": '😢',
  ':)': '🙂',
  ':-)': '🙂',
  ':(': '🙁',
  ':-(': '🙁',
  ';)': '😉',
  ';-)': '😉',
  ':P': '😛',
  ':-P': '😛',
  ':p': '😛',
  ':o': '😮',
  ':O': '😮',
  xD: '😆',
  XD: '😆',
  ':|': '😐',
};

export const escapeRegExp = (text: string): string => text.replace(/[.*+?^${}()|[\]\\]/g, '\\$&');

const longestFirst = Object.keys(EMOTICONS).sort((one, other) => other.length - one.length);
const standingAlone = new RegExp(`(^|\\s)(${longestFirst.map(escapeRegExp).join('|')})(?=\\s|$)`, 'g');

/** Emoticons with white space around them become emoji. */
export const replaceEmoticons = (text: string): string =>
  text.replace(standingAlone, (_, space: string, emoticon: string) => space + EMOTICONS[emoticon]);
