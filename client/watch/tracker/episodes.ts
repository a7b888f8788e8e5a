import type { TrackedEpisode, TvEpisode, TvSeason, WatchEntry } from '#contract/library/watch.ts';
import { serverNow } from '#core/time/serverNow.ts';

/** More the server does not keep for one title. */
export const MOST_EPISODES = 20_000;

type Airing = 'aired' | 'upcoming' | 'undated';

/** The catalogue's days begin where its clocks do. */
const today = (): string => new Date(serverNow()).toISOString().slice(0, 10);

export function airingOf({ airDate }: Pick<TvEpisode, 'airDate'>, day = today()): Airing {
  if (!airDate) return 'undated';
  return airDate <= day ? 'aired' : 'upcoming';
}

/** The chosen season, or the first real one where the show has no such season. */
export const shownSeason = (seasons: readonly TvSeason[], wanted: number): TvSeason | undefined =>
  seasons.find(({ number }) => number === wanted) ?? seasons.find(({ number }) => number > 0) ?? seasons[0];

/** The season one was last in. */
export const lastSeason = ({ season, episode }: Pick<WatchEntry, 'season' | 'episode'>): number =>
  season > 0 || episode > 0 ? season : 1;

/** Ticks or unticks episodes of one season. */
export type Ticks = {
  readonly season: number;
  readonly episodes: readonly number[];
  readonly isWatched: boolean;
};

export function withEpisodes(
  tracked: readonly TrackedEpisode[],
  { season, episodes, isWatched }: Ticks,
): readonly TrackedEpisode[] {
  const changed = new Set(episodes);
  const others = tracked.filter(one => one.season !== season || !changed.has(one.episode));
  return isWatched ? [...others, ...episodes.map(episode => ({ season, episode }))] : others;
}

/** The title once these episodes were watched: it is being watched, unless it was put aside on purpose. */
export function trackedEntry(entry: WatchEntry, watchedEpisodes: readonly TrackedEpisode[]): WatchEntry {
  let highest: TrackedEpisode = { season: 0, episode: 0 };
  for (const one of watchedEpisodes) {
    const isHigher =
      one.season > highest.season || (one.season === highest.season && one.episode > highest.episode);
    if (isHigher) highest = one;
  }
  const { season, episode } = highest;
  const isBegun = entry.status === 'planned' || entry.status === 'finished';
  return { ...entry, watchedEpisodes, season, episode, status: isBegun ? 'watching' : entry.status };
}

/** What one would watch now. */
export const nextEpisode = (
  episodes: readonly TvEpisode[],
  watched: ReadonlySet<number>,
): TvEpisode | undefined =>
  episodes.find(episode => !watched.has(episode.number) && airingOf(episode) !== 'upcoming');
