/*
 * Checks `unseenSuggestionCount` with a single idea per case. Each row gives the counts expected
 * for `all` and `mine`.
 */
import { expect, test } from 'vitest';
import type { Suggestion } from '#contract/installation/suggestions.ts';
import { unseenSuggestionCount } from './suggestionRules.ts';

/**
 * Minutes after noon: the board was last seen at 1, so 0 is before that and 2 after it.
 */
const at = (minute: number, ms = 0) => new Date(Date.UTC(2026, 4, 1, 12, minute, 0, ms)).toISOString();
const idea = (authorId: string, createdAt: string, updatedAt = createdAt): Suggestion => ({
  id: '',
  title: '',
  body: '',
  status: 0,
  statusNote: null,
  votes: 0,
  voted: false,
  authorName: '',
  authorId,
  createdAt,
  updatedAt,
});

// The update 900 ms after creation is within `FRESH_MS`, so it is no change. The one two minutes
// later is.
test.each([
  ["someone's new idea", idea('sam', at(2)), 1, 0],
  ["someone's old idea that was changed", idea('sam', at(0), at(2)), 0, 0],
  ['a new idea of the user', idea('maya', at(2), at(2, 900)), 0, 0],
  ['an idea of the user that a moderator has changed', idea('maya', at(0), at(2)), 1, 1],
])('decides whether %s counts as new, depending on the setting', (_, item, all, mine) => {
  // Passing null keeps null, since a default replaces only undefined.
  const count = (mode: 'all' | 'mine' | 'off', seen: string | null = at(1)) =>
    unseenSuggestionCount([item], 'maya', seen, mode);
  expect([count('all'), count('mine'), count('off'), count('all', null)]).toEqual([all, mine, 0, 0]);
});
