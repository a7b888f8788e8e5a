/*
 * Checks the size and order of the emoji list and what its search finds.
 */
import { expect, test } from 'vitest';
import { QUICK_REACTIONS } from '#chat/reactions/quickReactions.ts';
import { EMOJIS, searchEmojis } from './emojis.ts';

const found = (text: string) => searchEmojis(text).map(({ e }) => e);

test('has 128 different emojis, including all quick reactions', () => {
  const emojis = EMOJIS.map(({ e }) => e);
  expect(new Set(emojis).size).toBe(128);
  expect(emojis).toEqual(expect.arrayContaining([...QUICK_REACTIONS]));
  // Holds both ends of the list and neighbours at three places inside it, so an entry that is
  // added, removed or moved before one of them shows up.
  expect([0, 91, 92, 103, 104, 113, 114, 127].map(n => emojis[n])).toEqual([
    ...['😀', '🎃', '👍', '🫶', '\u2764\uFE0F', '\u2764\uFE0F\u200D\u{1F525}', '💯', '\u2049\uFE0F'],
  ]);
  expect(emojis.filter(e => [...e].length > 1)).toHaveLength(4);
});

test.each([
  ['heart', 12],
  ['happy', 5],
  ['HAPPY ', 5],
  ['', 128],
  ['no such thing', 0],
])('the search "%s" finds %d emojis', (text, count) => expect(found(text)).toHaveLength(count));

test('a search can match across words, and a pasted emoji finds itself', () => {
  expect(found('up l')).toEqual(['👍']);
  expect(found('\u2764\uFE0F')).toEqual(['\u2764\uFE0F']);
});
