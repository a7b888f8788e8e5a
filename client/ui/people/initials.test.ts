/*
 * Checks that initials are cut between visible characters, even where one consists of several code
 * points, and that a blank name gives a question mark.
 */
import { expect, test } from 'vitest';
import { getWordInitials, initials } from './initials.ts';

test('initials contain whole characters, such as emojis', () => {
  expect(initials('é')).toBe('É');
  expect(initials('a🦊b')).toBe('A🦊');
  expect(initials('👩🏽‍🚀❤️‍🔥!')).toBe('👩🏽‍🚀❤️‍🔥');
  expect(initials('नीलम', 1)).toBe('नी');
});

test('shows the initials of at most two words', () => {
  expect(['maya', 'Sam van Dyk', ' ', '👩🏽‍🚀 fox'].map(getWordInitials)).toEqual([
    'M',
    'SV',
    '?',
    '👩🏽‍🚀F',
  ]);
});
