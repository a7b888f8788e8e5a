import { replaceEmoticons } from './emoticons.ts';

const ELEMENT = '(?:\\p{Extended_Pictographic}\\uFE0F?\\p{Emoji_Modifier}?|\\p{Regional_Indicator}{2})';

/** One emoji as it is seen, however many characters it is made of. */
export const EMOJI_PATTERN = new RegExp(`${ELEMENT}(?:\\u200D${ELEMENT})*`, 'gu');

export type JumboSize = 'lg' | 'md' | 'sm';

const NOT_JUMBO = { jumbo: false, count: 0, size: 'lg' } as const;

/** A message of nothing but emoji is drawn large: the fewer, the larger. */
export function jumboEmojiSize(content: string): {
  readonly jumbo: boolean;
  readonly count: number;
  readonly size: JumboSize;
} {
  const text = replaceEmoticons(content);
  const count = text.match(EMOJI_PATTERN)?.length ?? 0;
  if (count === 0 || count > 30 || text.replace(EMOJI_PATTERN, '').trim()) return NOT_JUMBO;
  return { jumbo: true, count, size: count <= 3 ? 'lg' : count <= 8 ? 'md' : 'sm' };
}
