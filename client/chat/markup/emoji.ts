import { EMOJI } from '#rules/text/emoji.ts';

const EMOTICONS: Readonly<Record<string, string>> = {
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

const escapeRegExp = (text: string): string => text.replace(/[.*+?^${}()|[\]\\]/g, '\\$&');

const longestFirst = Object.keys(EMOTICONS).sort((one, other) => other.length - one.length);
const standingAlone = new RegExp(`(^|\\s)(${longestFirst.map(escapeRegExp).join('|')})(?=\\s|$)`, 'g');

/** Turns emoticons into emoji if there is white space around them. */
export const replaceEmoticons = (text: string): string =>
  text.replace(standingAlone, (_, space: string, emoticon: string) => space + EMOTICONS[emoticon]);

const EMOJI_PATTERN = new RegExp(EMOJI, 'gu');

/** Returns the size for a message with only emoji: the fewer emoji, the larger. Returns null for other messages. */
export function getJumboSize(content: string): 'lg' | 'md' | 'sm' | null {
  const text = replaceEmoticons(content);
  const count = text.match(EMOJI_PATTERN)?.length ?? 0;
  if (count === 0 || count > 30 || text.replace(EMOJI_PATTERN, '').trim()) return null;
  return count <= 3 ? 'lg' : count <= 8 ? 'md' : 'sm';
}
