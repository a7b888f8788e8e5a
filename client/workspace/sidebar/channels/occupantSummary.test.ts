/*
 * Checks that up to three names are written out, while more become two names and a number: five
 * names give "3 others".
 */
import { expect, test } from 'vitest';
import { getOccupantSummary } from './occupantSummary.ts';

test.each([
  ['You', ['you']],
  ['You and Dana', ['you', 'Dana']],
  ['Ana, Ben and you', ['Ana', 'Ben', 'you']],
  ['Ana, Ben and 2 others', ['Ana', 'Ben', 'Cleo', 'Dana']],
  ['Ana, Ben and 3 others', ['Ana', 'Ben', 'Cleo', 'Dana', 'you']],
])('sums up the people in a voice channel: %s', (text, names) => {
  expect(getOccupantSummary(names)).toBe(text);
});
