/*
 * Checks filtering, sorting, the genre list and grouping with four small entries. They differ in
 * accents, letter case, missing years and null or empty genres, so the expected orders also fix
 * how ties and gaps are treated.
 */
import { expect, test } from 'vitest';
import type { WatchEntry } from '#contract/library/watch.ts';
import { defaultWatchFilter, type WatchFilters } from '../watchOptions.ts';
import { filterWatchLibrary, getGenres, groupByGenre } from './filterWatchLibrary.ts';

/**
 * The cast hides that other fields are absent, so a test that depends on one must pass it in.
 */
const entry = (title: string, given: Partial<WatchEntry> = {}) =>
  ({ id: title, title, kind: 'movie', status: 'planned', rating: null, year: null, ...given }) as WatchEntry;

/**
 * By updatedAt the order is Ébb, Fox, Anchor, Bus, which is what the default sort should give.
 */
const ENTRIES = [
  entry('Anchor', { rating: 6, year: '2024', genres: ['Drama', 'Comedy'], updatedAt: '2026-03' }),
  entry('Ébb', { genres: null, updatedAt: '2026-05' }),
  entry('Fox', { kind: 'tv', status: 'watching', year: '1998', genres: ['drama'], updatedAt: '2026-04' }),
  entry('Bus', { rating: 6, genres: [], updatedAt: '2026-01' }),
];

// Anchor and Bus tie with a rating of 6, so their titles decide, and unrated titles follow. Titles
// without a year come last in the same way. The genre 'Drama' also finds 'drama', and '__none'
// finds both null and an empty list.
test.each<[Partial<WatchFilters>, string]>([
  [{}, 'Ébb Fox Anchor Bus'],
  [{ query: '  ' }, 'Ébb Fox Anchor Bus'],
  [{ query: ' FO' }, 'Fox'],
  [{ sort: 'title' }, 'Anchor Bus Ébb Fox'],
  [{ sort: 'rating' }, 'Anchor Bus Ébb Fox'],
  [{ sort: 'year' }, 'Anchor Fox Bus Ébb'],
  [{ genre: 'Drama' }, 'Fox Anchor'],
  [{ genre: '__none' }, 'Ébb Bus'],
  [{ kind: 'tv', status: 'watching' }, 'Fox'],
  [{ kind: 'tv', status: 'finished' }, ''],
])('the filters %o show "%s"', (filters, titles) => {
  const shown = filterWatchLibrary(ENTRIES, { ...defaultWatchFilter(), ...filters });
  expect(shown.map(({ title }) => title).join(' ')).toBe(titles);
});

test('lists a title under each of its genres, or only under the selected one', () => {
  const groups = (genre: string) =>
    groupByGenre(ENTRIES, { genre }).map(([name, entries]) => [name, entries.length]);
  expect(getGenres(ENTRIES)).toEqual(['Comedy', 'drama', 'Drama']);
  // Four entries add up to five because Anchor is in both Comedy and Drama.
  expect(groups('')).toEqual([
    ['Comedy', 1],
    ['drama', 1],
    ['Drama', 1],
    ['Uncategorized', 2],
  ]);
  // Grouping doesn't filter: it puts all the entries it is given under the selected genre, even
  // those that lack it, so they have to be filtered beforehand.
  expect(groups('Drama')).toEqual([['Drama', 4]]);
});
