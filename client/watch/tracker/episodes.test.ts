/*
 * Checks the pure helpers behind the episode tracker: which season opens first, how air dates are
 * classed, and how ticking or clearing episodes changes a title's status and last position.
 */
import { expect, test } from 'vitest';
import type { TvSeason, WatchEntry } from '#contract/library/watch.ts';
import { applyMarks, getAiring, getLastSeason, getTrackedEntry, getVisibleSeason } from './episodes.ts';

/**
 * Season 0 holds the specials. The cast is enough because choosing a season reads only `number`.
 */
const SEASONS = [0, 1, 2].map(number => ({ number })) as unknown as readonly TvSeason[];

test.each([
  ['the first season, before anything was watched', { season: 0, episode: 0 }, 1],
  ['the specials, after one of them', { season: 0, episode: 3 }, 0],
  ['the season that the user watched last', { season: 2, episode: 1 }, 2],
  ['the first season, if the show has no such season', { season: 7, episode: 1 }, 1],
])('the tracker starts with %s', (_, entry, number) => {
  expect(getVisibleSeason(SEASONS, getLastSeason(entry))?.number).toBe(number);
});

test('an episode that airs today counts as aired', () => {
  const day = '2026-12-30';
  // The day is passed in, so the result doesn't depend on the clock.
  const airings = ['2026-12-30', '2026-12-31', null].map(airDate => getAiring({ airDate }, day));
  expect(airings).toEqual(['aired', 'upcoming', 'undated']);
});

test.each([
  ['planned', 'watching'],
  ['finished', 'watching'],
  ['paused', 'paused'],
] as const)('a title that was %s is %s after an episode changes', (status, next) => {
  // Season 3, episode 9 is a stale position that must be replaced by the highest tracked episode.
  const entry = { status, watchedEpisodes: null, season: 3, episode: 9 } as WatchEntry;
  // Listed out of order on purpose: the position must be episode 2, the highest, not the last one
  // added.
  const ticked = applyMarks([], { season: 1, episodes: [2, 1], isWatched: true });
  expect(getTrackedEntry(entry, ticked)).toMatchObject({ status: next, season: 1, episode: 2 });
  // Episode 3 was never tracked, and clearing it must do no harm.
  const cleared = applyMarks(ticked, { season: 1, episodes: [1, 2, 3], isWatched: false });
  expect(getTrackedEntry(entry, cleared)).toMatchObject({
    status: next,
    watchedEpisodes: [],
    season: 0,
    episode: 0,
  });
});
