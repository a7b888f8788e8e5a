import type { TrackedEpisode, TvEpisode, TvSeason, WatchEntry } from '#contract/library/watch.ts';
import { getServerTime } from '#core/time/serverTime.ts';

/** Maximum number of episodes that the server saves for a title. */
export const MAX_EPISODES = 20_000;

type Airing = 'aired' | 'upcoming' | 'undated';

/** Returns today's date in UTC, because the catalogue uses UTC too. */
const today = (): string => new Date(getServerTime()).toISOString().slice(0, 10);

export function getAiring({ airDate }: Pick<TvEpisode, 'airDate'>, day = today()): Airing {
  if (!airDate) return 'undated';
  return airDate <= day ? 'aired' : 'upcoming';
}

/** Returns the requested season, or the first regular one if the show doesn't have it. */
export const getVisibleSeason = (seasons: readonly TvSeason[], requested: number): TvSeason | undefined =>
  seasons.find(({ number }) => number === requested) ??
  seasons.find(({ number }) => number > 0) ??
  seasons[0];

/** Returns the season that the user watched last, or 1 if they haven't started. */
export const getLastSeason = ({ season, episode }: Pick<WatchEntry, 'season' | 'episode'>): number =>
  season > 0 || episode > 0 ? season : 1;

/** Marks episodes of a season as watched or not watched. */
export type EpisodeMarks = {
  readonly season: number;
  readonly episodes: readonly number[];
  readonly isWatched: boolean;
};

export function applyMarks(
  tracked: readonly TrackedEpisode[],
  { season, episodes, isWatched }: EpisodeMarks,
): readonly TrackedEpisode[] {
  const changed = new Set(episodes);
  const others = tracked.filter(one => one.season !== season || !changed.has(one.episode));
  return isWatched ? [...others, ...episodes.map(episode => ({ season, episode }))] : others;
}

/**
 * Returns the title after a change of its watched episodes. Its status becomes "watching", unless the user
 * has paused or dropped it.
 */
export function getTrackedEntry(entry: WatchEntry, watchedEpisodes: readonly TrackedEpisode[]): WatchEntry {
  let highest: TrackedEpisode = { season: 0, episode: 0 };
  for (const one of watchedEpisodes) {
    const isHigher =
      one.season > highest.season || (one.season === highest.season && one.episode > highest.episode);
    if (isHigher) highest = one;
  }
  const { season, episode } = highest;
  const isStarting = entry.status === 'planned' || entry.status === 'finished';
  return { ...entry, watchedEpisodes, season, episode, status: isStarting ? 'watching' : entry.status };
}

/** Returns the first unwatched episode that isn't upcoming. */
export const getNextEpisode = (
  episodes: readonly TvEpisode[],
  watched: ReadonlySet<number>,
): TvEpisode | undefined =>
  episodes.find(episode => !watched.has(episode.number) && getAiring(episode) !== 'upcoming');
