/*
 * Tests small display rules of the chat as tables of inputs and expected results: grouping, file
 * sizes, picture sizes and the names behind a reaction. The grouping cases compare variations of
 * one message with `first`, which was sent at noon.
 */
import { expect, it } from 'vitest';
import { formatReactionNames } from '../people.ts';
import { formatSize } from './attachment/formatSize.ts';
import { getSizeInMessage } from './attachment/pictureSizes.ts';
import { isGroupedWith } from './grouping.ts';

const message = (at: string, more = {}) => ({
  authorId: 'ann',
  createdAt: `2025-03-04T${at}Z`,
  replyToId: null,
  systemType: null,
  ...more,
});
const first = message('12:00:00');

// The limit is inclusive: 12:05:00 is exactly 300,000 ms after `first`, while 12:05:01 is 301,000
// ms after it.
it.each([
  ['five minutes later', message('12:05:00'), true],
  ['a second later than that', message('12:05:01'), false],
  ['with an earlier time', message('11:59:59'), false],
  ['by someone else', message('12:01:00', { authorId: 'bob' }), false],
  ['that is a reply', message('12:01:00', { replyToId: 7 }), false],
  ['that is a notice', message('12:01:00', { systemType: 'join' }), false],
])('a message %s is grouped with the previous one: %s', (_, next, expected) => {
  expect(isGroupedWith(first, next, false)).toBe(expected);
});

it('shows the author again on a new day', () => {
  expect(isGroupedWith(first, message('12:01:00'), true)).toBe(false);
});

// 1,536 / 1,024 is 1.5, which is shown as 2 KB without decimals.
it.each([
  [0, '0 B'],
  [1_023, '1023 B'],
  [1_536, '2 KB'],
  [1_048_576, '1.0 MB'],
])('formats %i bytes as %s', (bytes, text) => {
  expect(formatSize(bytes)).toBe(text);
});

// Proportions are kept: 2,000 × 500 shrinks by 0.21 to a width of 420. With 300 × 900 the height
// of 320 decides, and 300 × 320 / 900 is rounded to 107.
it.each([
  [2_000, 500, '420 × 105'],
  [300, 900, '107 × 320'],
  [60, 40, '60 × 40'],
])('shows a picture of %i × %i as %s', (width, height, shown) => {
  expect(Object.values(getSizeInMessage({ width, height })).join(' × ')).toBe(shown);
});

/**
 * `gone` has no entry here, so it must appear as `Unknown`.
 */
const people = new Map(['Ann', 'Bob', 'Cy'].map(displayName => [displayName, { displayName }]));

it.each([
  [['me'], 'You'],
  [['Ann', 'gone'], 'Ann and Unknown'],
  [['me', 'Ann', 'Bob'], 'You, Ann and Bob'],
  [['me', 'Ann', 'Bob', 'Cy'], 'You, Ann, Bob and 1 other'],
  [['me', 'Ann', 'Bob', 'Cy', 'gone'], 'You, Ann, Bob and 2 others'],
])('formats the reactions of %j as %s', (ids, text) => {
  expect(formatReactionNames(ids, 'me', people)).toBe(text);
});
