/*
 * Checks that titles are merged across collections by their latest state, leaving out the watch
 * history and collections that are not in the lists.
 */
import { expect, test } from 'vitest';
import type { WatchCollection, WatchEntry } from '#contract/library/watch.ts';
import { countWithStatus, getShelfTitles } from './shelves.ts';

/**
 * Hours keeps the default tmdbId of 1 in each shelf and counts as one title, although its entry
 * ids differ.
 */
const entry = (title: string, status: WatchEntry['status'], updatedAt: string, tmdbId = 1) =>
  ({ id: `${title} ${updatedAt}`, kind: 'tv', title, status, updatedAt, tmdbId }) as WatchEntry;
const shelf = (id: string, entries: readonly WatchEntry[], history = false) =>
  ({ id, name: id, entries, history }) as WatchCollection;

test('counts a title in two collections once, in its latest state', () => {
  const collections = [
    shelf('a', [entry('Hours', 'planned', '2026-01'), entry('Moth', 'watching', '2026-02', 2)]),
    shelf('b', [entry('Hours', 'watching', '2026-03')]),
    shelf('deleted', [entry('Soup', 'watching', '2026-04', 3)]),
    shelf('seen', [entry('Hours', 'finished', '2026-05')], true),
  ];
  // There is no list for the shelf named deleted, so Soup must not appear.
  const lists = ['a', 'b', 'seen'].map(id => ({ id, name: id, description: '', shared: false, count: 0 }));
  const { titles, watching } = getShelfTitles(lists, collections);
  // Hours comes first because its change in shelf b is later than that of Moth. Its even later
  // entry in seen is history and doesn't count.
  expect(titles.map(({ title }) => title)).toEqual(['Hours', 'Moth']);
  expect([countWithStatus(titles, 'watching'), countWithStatus(titles, 'planned')]).toEqual([2, 0]);
  expect(watching.map(({ collection }) => collection.id)).toEqual(['b', 'a']);
});
