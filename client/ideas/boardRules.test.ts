/*
 * Tests the rules for the order of ideas, the collapsing of columns and the right to delete. They
 * are plain functions, so small made-up ideas are enough and nothing is rendered.
 */
import { expect, test } from 'vitest';
import type { Suggestion } from '#contract/installation/suggestions.ts';
import { canDelete, compareSuggestions, getColumnCards } from './boardRules.ts';

const idea = (
  id: string,
  votes: number,
  createdAt: string,
  status: Suggestion['status'] = 0,
): Suggestion => ({
  id,
  title: id,
  body: '',
  images: [],
  status,
  statusNote: null,
  votes,
  voted: false,
  authorId: 'sam',
  authorName: 'Sam',
  createdAt,
  updatedAt: createdAt,
});

test('sorts ideas by votes, and ideas with the same number of votes by date, newest first', () => {
  const old = idea('old', 2, '2026-01-01T10:00:00Z');
  const recent = idea('recent', 2, '2026-03-01T10:00:00Z');
  // Has the oldest date but the most votes, so it comes first only if votes outweigh dates.
  const wanted = idea('wanted', 3, '2025-01-01T10:00:00Z');
  expect([old, wanted, recent].sort(compareSuggestions)).toEqual([wanted, recent, old]);
});

test('collapses columns of finished ideas to three cards, and no other columns', () => {
  // The function never looks inside the items, so numbers can stand in for ideas.
  const five = [1, 2, 3, 4, 5];
  expect(getColumnCards(3, five, false)).toEqual({ rest: 2, shown: [1, 2, 3] });
  // `rest` stays 2 when unfolded, because the column needs it to keep offering "Show less".
  expect(getColumnCards(3, five, true)).toEqual({ rest: 2, shown: five });
  // Three cards fit the preview exactly, so there is nothing to collapse.
  expect(getColumnCards(4, [1, 2, 3], false)).toEqual({ rest: 0, shown: [1, 2, 3] });
  expect(getColumnCards(1, five, false)).toEqual({ rest: 0, shown: five });
});

test('authors can delete their idea until it is planned, moderators can delete any', () => {
  const suggested = idea('a', 1, '');
  // Differs from the idea above in its status, 1 instead of 0, which is what ends the author's
  // right to delete.
  const planned = idea('b', 1, '', 1);
  const writer = { isMine: true, canModerate: false };
  expect([suggested, planned].map(item => canDelete(item, writer))).toEqual([true, false]);
  expect(canDelete(planned, { isMine: false, canModerate: true })).toBe(true);
  expect(canDelete(suggested, { isMine: false, canModerate: false })).toBe(false);
});
