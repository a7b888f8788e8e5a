/*
 * Serves the movie and TV catalog: genres, browsing, title details, seasons, episodes and where a
 * title can be watched. Lists start from `getCatalog` and single titles from `getCatalogTitle`;
 * both refuse with 503 if the database has no catalog. Stored titles are never changed here:
 * handlers build new objects and turn stored picture values into addresses with
 * `getPictureAddress` on the way out. The collection code uses the lookups and `catalogFields`
 * too.
 */
import type {
  WatchCatalogItem,
  WatchKind,
  WatchProvider,
  WatchProviders,
  WatchTitle,
  watchEndpoints,
} from '#contract/library/watch.ts';
import { foldText } from '#rules/text/foldText.ts';
import { Refusal } from '../../checks.ts';
import type { Database } from '../../database.ts';
import type { Handlers } from '../../web/handlers.ts';
import type { CatalogTitle } from '../stored.ts';
import { getPictureAddress, WATCH_PICTURES } from './pictures.ts';
import { SERVICES } from './services.ts';

/** Replaces the catalog of movies and shows that a real server uses. */

const PAGE_SIZE = 60;

const REGIONS = {
  DE: 'Germany',
  FR: 'France',
  GH: 'Ghana',
  IS: 'Iceland',
  JP: 'Japan',
  GB: 'United Kingdom',
  US: 'United States',
};

/** Nothing can be watched in this region. */
const EMPTY_REGION = 'IS';

/**
 * The kind is part of the key because a movie and a show can have the same number. The id 42 and
 * the path text `42` both give `tv:42`.
 */
export const watchKey = (kind: string, id: number | string) => `${kind}:${id}`;

/** Returns the title with this id. Returns undefined if the catalog doesn't contain it, or if there is no catalog. */
export const findTitle = ({ watchCatalog }: Database, kind: string, id: number | string) =>
  watchCatalog?.get(watchKey(kind, id));

export function getCatalogTitle(database: Database, kind: string, id: number | string): CatalogTitle {
  // Called only for its 503. Without it, a server with no catalog would answer 404, as if just
  // this title were missing.
  getCatalog(database);
  const title = findTitle(database, kind, id);
  if (!title) throw new Refusal(404, "This title isn't in the catalog.");
  return title;
}

/**
 * Returns a new array, so callers can sort it without changing the order of the stored titles.
 */
function getCatalog({ watchCatalog }: Database): readonly CatalogTitle[] {
  if (!watchCatalog) throw new Refusal(503, 'This server has no movie and TV catalog.');
  return [...watchCatalog.values()];
}

const toItem = (database: Database, title: CatalogTitle): WatchCatalogItem => ({
  kind: title.kind,
  id: title.id,
  title: title.title,
  year: title.year,
  poster: getPictureAddress(database, title.poster),
  score: title.score,
});

const getTitlesOfKind = (database: Database, kind: string | undefined) =>
  getCatalog(database).filter(title => title.kind === kind);

/**
 * Returns the genres of all titles of this kind in alphabetical order. A genre's id is its position
 * in the list of all genres.
 */
function getGenres(database: Database, kind: string | undefined) {
  // Ids are given before filtering by kind, so a genre has the same id for movies and shows. If
  // all genres are Action, Comedy and Drama and shows lack Comedy, shows get ids 1 and 3. A new
  // genre in the catalog shifts the ids after it, so they shouldn't be stored.
  const all = [...new Set(getCatalog(database).flatMap(({ genres }) => genres))].sort();
  const used = new Set(getTitlesOfKind(database, kind).flatMap(({ genres }) => genres));
  return all.map((name, index) => ({ id: index + 1, name })).filter(({ name }) => used.has(name));
}

type Order = (one: CatalogTitle, other: CatalogTitle) => number;

/**
 * Dates are `YYYY-MM-DD`, so comparing them as text also puts them in order of time.
 */
const newestFirst: Order = (one, other) => other.released.localeCompare(one.released);

const ORDERS = new Map<string | undefined, Order>([
  ['vote_average.desc', (one, other) => other.score - one.score],
  ['primary_release_date.desc', newestFirst],
  ['first_air_date.desc', newestFirst],
]);

const byPopularity: Order = (one, other) => other.popularity - one.popularity;

/**
 * A text search stays within the kind but ignores genre, category and sort. Those apply only when
 * no words are given. Without a kind, nothing matches.
 */
function find(database: Database, query: Readonly<Record<string, string | undefined>>): CatalogTitle[] {
  const titles = getTitlesOfKind(database, query.kind);
  const words = foldText(query.q?.trim() ?? '');
  if (words) {
    // Earlier matches rank higher: for `star`, the folded title `star harbor` (place 0) comes
    // before `the star` (place 4). Equal places fall back to popularity.
    const place = ({ title }: CatalogTitle) => foldText(title).indexOf(words);
    return titles
      .filter(title => place(title) >= 0)
      .sort((one, other) => place(one) - place(other) || byPopularity(one, other));
  }
  const genre = getGenres(database, query.kind).find(({ id }) => `${id}` === query.genre)?.name;
  return titles
    .filter(({ genres }) => !query.genre || genres.includes(genre ?? ''))
    .filter(({ category }) => !query.category || category === query.category)
    .sort(ORDERS.get(query.sort) ?? byPopularity);
}

/** Picks the same services for a title every time, but different ones in each region. */
function getProviders(database: Database, { kind, id }: CatalogTitle, region: string): WatchProviders {
  // For id 10 in `US` the seed is 10 + 85 + 83 = 178. `pick(4)` then keeps index 2, as 178 + 6 =
  // 184 divides by 4, but not index 0 or 1. A region of fewer than two characters makes the seed
  // NaN, so no service is picked.
  const seed = id + region.charCodeAt(0) + region.charCodeAt(1);
  // Mapping comes before filtering so that `id` and the logo's number are the position in
  // `SERVICES`, not the position among the picked ones.
  const pick = (every: number): WatchProvider[] =>
    SERVICES.map(({ name, hasLogo }, index) => ({
      id: index,
      name,
      logo: getPictureAddress(database, hasLogo ? `${WATCH_PICTURES}service-${index}.svg` : null),
    })).filter((_, index) => region !== EMPTY_REGION && (seed + index * 3) % every === 0);
  return {
    region,
    subscription: pick(3),
    free: pick(11),
    ads: pick(7),
    rent: pick(4),
    buy: pick(5),
    link: region === EMPTY_REGION ? '' : `https://www.themoviedb.org/${kind}/${id}/watch?locale=${region}`,
  };
}

export const catalogHandlers = {
  // The one handler here that also answers without a catalog, so clients can ask before they use
  // the others.
  configured: ({ database }) => ({ configured: database.watchCatalog !== null }),

  genres: ({ database, query }) => getGenres(database, query.kind),

  browse({ database, query }) {
    const found = find(database, query);
    // A missing, non-numeric, zero or negative page counts as page 1. Page 3 starts at 120. A page
    // past the end gives no items, while `pages` still tells the real count.
    const start = (Math.max(1, Number(query.page) || 1) - 1) * PAGE_SIZE;
    return {
      items: found.slice(start, start + PAGE_SIZE).map(title => toItem(database, title)),
      pages: Math.ceil(found.length / PAGE_SIZE),
    };
  },

  title({ database, path }): WatchTitle {
    const title = getCatalogTitle(database, path.kind, path.id);
    // Fields are picked by name so that the ones used for searching and sorting, and the episode
    // lists in `parts`, aren't sent.
    const { overview, genres, seasons, episodes, trailer } = title;
    return { ...toItem(database, title), overview, genres, seasons, episodes, trailer };
  },

  regions({ database }) {
    // Called only to refuse with 503 if there is no catalog, since the list itself is fixed.
    getCatalog(database);
    return Object.entries(REGIONS).map(([code, name]) => ({ code, name }));
  },

  providers: ({ database, path, query }) =>
    getProviders(database, getCatalogTitle(database, path.kind, path.id), query.region ?? 'US'),

  seasons: ({ database, path }) =>
    getCatalogTitle(database, 'tv', path.id).parts.map(({ number, name, episodeCount }) => ({
      number,
      name,
      episodeCount,
    })),

  episodes({ database, path }) {
    const { parts } = getCatalogTitle(database, 'tv', path.id);
    // The season in the path is text, so the number is converted for the comparison. `1` finds
    // season 1, but `01` doesn't.
    const season = parts.find(({ number }) => `${number}` === path.season);
    if (!season) throw new Refusal(404, "This season isn't in the catalog.");
    const episodes = season.episodes.map(one => ({ ...one, still: getPictureAddress(database, one.still) }));
    return { number: season.number, episodes };
  },
} satisfies Partial<Handlers<typeof watchEndpoints>>;

/** Returns the catalog's data for a title that is added to a collection. */
export const catalogFields = ({ kind, id, title, year, poster, genres }: CatalogTitle) => ({
  kind,
  tmdbId: id,
  title,
  year,
  poster,
  genres,
});

/**
 * The request checks for collections use this list. A new `WatchKind` has to be added by hand,
 * because `satisfies` only rejects wrong kinds, not absent ones.
 */
export const KINDS = ['movie', 'tv'] as const satisfies readonly WatchKind[];
