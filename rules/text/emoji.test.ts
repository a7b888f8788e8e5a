/*
 * Checks that joined, tinted and flag sequences count as one emoji, while fragments and repeats
 * don't.
 */
import { expect, test } from 'vitest';
import { isEmoji } from './emoji.ts';

test('recognizes a single emoji, but not words or several emoji', () => {
  const emoji = [
    '👍',
    '👍🏽',
    '❤️',
    '❤',
    '❤️‍🔥',
    '👩🏽‍🚀',
    '👨‍👩‍👧',
    '🇩🇰',
    '1️⃣',
    '🏴\u{e0067}\u{e0062}\u{e0065}\u{e006e}\u{e0067}\u{e007f}',
  ];
  const others = ['', 'lol', '1', '#', '👍👍', '👍 ', 'a👍', '🇩🇰🇩🇰', '\u200d', '🏽', 'ж'];
  // Filtering makes a failure list the offending texts.
  expect(emoji.filter(one => !isEmoji(one))).toEqual([]);
  expect(others.filter(isEmoji)).toEqual([]);
});
