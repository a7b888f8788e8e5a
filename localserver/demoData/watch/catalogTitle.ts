/*
 * Turns the short form in which demo titles are written down into full catalog titles, and builds
 * their seasons. Names pass through `aired` and `season` into `parts`, from which `toCatalogTitle`
 * derives the counts. Dates made by `inWeeks` are relative to the moment of the call.
 */
import type {
  TvEpisode,
  TvSeason,
  TvSeasonEpisodes,
  WatchCategory,
  WatchKind,
} from '#contract/library/watch.ts';
import type { CatalogTitle } from '../../library/stored.ts';
import { WATCH_PICTURES } from '../../library/watch/pictures.ts';

type Season = TvSeason & TvSeasonEpisodes;

export type Given = {
  readonly kind: WatchKind;
  readonly title: string;
  readonly released: string;
  readonly genres: string;
  readonly score: number;
  readonly overview: string;
  /** Name of a painted poster. If missing, the title gets a drawn poster. If null, it has none. */
  readonly art?: string | null;
  readonly category?: WatchCategory;
  readonly trailer?: string;
  readonly parts?: readonly Season[];
};

/** Ids and popularity depend on the order of the titles. */
export function toCatalogTitle({ art, parts = [], ...given }: Given, index: number): CatalogTitle {
  const { kind, released } = given;
  const id = index + 1;
  const drawn = art === null ? null : `${WATCH_PICTURES}${kind}-${id}.svg`;
  // Specials are season 0. They stay in `parts` but aren't counted: seasons 0, 1 and 2 with 1, 11
  // and 8 episodes give 2 seasons and 19 episodes.
  const regular = parts.filter(({ number }) => number > 0);
  // Fields before the spread are defaults that a given value replaces. Fields after it are
  // derived, so they win over given ones.
  return {
    category: 'all',
    trailer: null,
    ...given,
    id,
    genres: given.genres.split(', '),
    score: Math.round(given.score * 10) / 10,
    year: released.slice(0, 4) || null,
    poster: art ? `${WATCH_PICTURES}${art}.webp` : drawn,
    popularity: 10_000 - index,
    parts,
    seasons: kind === 'tv' ? regular.length : null,
    episodes: kind === 'tv' ? regular.reduce((sum, { episodeCount }) => sum + episodeCount, 0) : null,
  };
}

type Episode = Partial<TvEpisode> & { readonly name: string };

export function season(number: number, episodes: readonly Episode[], name?: string): Season {
  // Episodes are numbered from 1 in list order. Each is spread last, so a field it brings replaces
  // the default.
  return {
    number,
    name: name ?? `Season ${number}`,
    episodeCount: episodes.length,
    episodes: episodes.map((episode, index) => ({
      number: index + 1,
      airDate: null,
      runtime: null,
      still: null,
      overview: '',
      ...episode,
    })),
  };
}

const WEEK_MS = 7 * 24 * 3_600_000;
/** `YYYY-MM-DD`. */
export const inWeeks = (weeks: number) => new Date(Date.now() + weeks * WEEK_MS).toISOString().slice(0, 10);

/** Returns the episodes with these names. They came out weekly, starting this many weeks ago. */
export const aired = (names: readonly string[], weeksAgo: number) =>
  names.map((name, index) => ({
    name,
    runtime: 30 + ((index * 7) % 20),
    airDate: inWeeks(index - weeksAgo),
  }));
