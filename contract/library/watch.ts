import { del, get, post, put } from '../endpoint.ts';
import { optional, TEXTS } from '../model.ts';
import type { Opaque } from '../opaque.ts';

export type WatchKind = 'movie' | 'tv';

export type WatchStatus = 'planned' | 'watching' | 'finished' | 'paused' | 'dropped';

/** Season 0 contains a show's specials. */
export type TrackedEpisode = { readonly season: number; readonly episode: number };

export type WatchEntry = {
  readonly id: Opaque;
  readonly kind: WatchKind;
  /** The TMDB id. Null if the user typed the title in. */
  readonly tmdbId: number | null;
  readonly title: string;
  readonly year: string | null;
  /** An absolute URL. */
  readonly poster: string | null;
  readonly status: WatchStatus;
  /** The last season and episode that the user watched. Both are 0 if there is none. */
  readonly season: number;
  readonly episode: number;
  /** Missing or null if single episodes were never recorded for this entry. */
  readonly watchedEpisodes?: readonly TrackedEpisode[] | null;
  /** Missing or null if the genres were never loaded from the catalog. Empty if the title has none. */
  readonly genres?: readonly string[] | null;
  /** 1 to 10. */
  readonly rating: number | null;
  readonly notes: string;
  readonly updatedAt: string;
};

export type WatchCollection = {
  readonly id: Opaque;
  readonly name: string;
  readonly description: string;
  /** True if everyone with the link can read it. */
  readonly shared: boolean;
  /** Token in the link to the collection. Only valid while `shared` is true. */
  readonly shareToken: string | null;
  /** True only for the watched history. */
  readonly history: boolean;
  readonly entries: readonly WatchEntry[];
};

/** One of the user's own collections, without its titles. */
export type WatchCollectionSummary = Pick<WatchCollection, 'id' | 'name' | 'description' | 'shared'> & {
  readonly count: number;
};

/** Someone's collection, opened through its link. */
export type SharedWatchCollection = Pick<WatchCollection, 'name' | 'description' | 'entries'> & {
  readonly ownerName: string;
  /** True if the signed-in user owns the collection. */
  readonly mine: boolean;
};

export type WatchBookmark = {
  readonly token: string;
  readonly name: string;
  readonly ownerName: string;
  readonly count: number;
  /** False if the link no longer opens the collection. */
  readonly available: boolean;
};

export type WatchCatalogItem = {
  readonly kind: WatchKind;
  readonly id: number;
  readonly title: string;
  readonly year: string | null;
  readonly poster: string | null;
  /** Average rating from 0 to 10. 0 means that there is none. */
  readonly score: number;
};

export type WatchCatalogPage = { readonly items: readonly WatchCatalogItem[]; readonly pages: number };

export type WatchTitle = WatchCatalogItem & {
  readonly overview: string;
  readonly genres: readonly string[];
  /** Only set for shows. */
  readonly seasons: number | null;
  readonly episodes: number | null;
  /** Id of a YouTube video. */
  readonly trailer: string | null;
};

export type WatchGenre = { readonly id: Opaque; readonly name: string };

/** A country with known providers. `code` has two letters. */
export type WatchRegion = { readonly code: string; readonly name: string };

export type WatchProvider = { readonly id: Opaque; readonly name: string; readonly logo: string | null };

export type WatchProviders = {
  readonly region: string;
  readonly subscription: readonly WatchProvider[];
  readonly free: readonly WatchProvider[];
  readonly ads: readonly WatchProvider[];
  readonly rent: readonly WatchProvider[];
  readonly buy: readonly WatchProvider[];
  /** A page that lists all ways to watch the title. Can be empty. */
  readonly link: string;
};

export type TvSeason = { readonly number: number; readonly name: string; readonly episodeCount: number };

export type TvEpisode = {
  readonly number: number;
  readonly name: string;
  /** `YYYY-MM-DD`. Null if it wasn't announced yet. */
  readonly airDate: string | null;
  /** In minutes. 0 or null if unknown. */
  readonly runtime: number | null;
  readonly still: string | null;
  readonly overview: string;
};

export type TvSeasonEpisodes = { readonly number: number; readonly episodes: readonly TvEpisode[] };

export type WatchCategory =
  'all' | 'k-drama' | 'indian-drama' | 'pakistani-drama' | 'c-drama' | 'j-drama' | 'thai-drama' | 'anime';

export type WatchSort =
  'popularity.desc' | 'vote_average.desc' | 'primary_release_date.desc' | 'first_air_date.desc';

const titlePath = (kind: WatchKind, id: number) => ({ path: { kind, id } });
const collectionPath = (collectionId: Opaque) => ({ path: { collectionId } });
const tokenPath = (token: string) => ({ path: { token } });

const ENTRY = {
  kind: 'text',
  tmdbId: optional('number'),
  title: 'text or empty',
  year: 'text or null',
  poster: 'text or null',
  status: 'text or empty',
  season: 'number or 0',
  episode: 'number or 0',
  rating: optional('number'),
  notes: 'text or empty',
  updatedAt: 'text or empty',
} as const;
const ABOUT_LIST = { name: 'text or empty', description: 'text or empty' } as const;
const LIST = {
  ...ABOUT_LIST,
  shareToken: 'text or null',
  history: 'flag',
  entries: optional([ENTRY]),
} as const;
const ITEM = {
  kind: 'text',
  id: 'number',
  title: 'text or empty',
  year: 'text or null',
  poster: 'text or null',
  score: 'number or 0',
} as const;
const PROVIDERS = optional([{ name: 'text', logo: 'text or null' }]);

/** The watch library. All requests except GET change it, and make every open watch screen load it again. */
export const watchEndpoints = {
  /** False if the server has no access to the catalog. Collections work without it. */
  configured: get('/api/watch/catalog').answers<{ readonly configured: boolean }>(),
  genres: get('/api/watch/genres', (kind: WatchKind) => ({ query: { kind } })).answers<readonly WatchGenre[]>(
    [{ name: 'text' }],
  ),
  /** A search covers all titles, so it ignores genre and category. */
  browse: get(
    '/api/watch/browse',
    (
      kind: WatchKind,
      query: string,
      genre: string,
      sort: WatchSort,
      page: number,
      category: WatchCategory = 'all',
    ) => ({
      query: {
        kind,
        q: query,
        sort,
        page,
        genre: query ? undefined : genre || undefined,
        category: query || category === 'all' ? undefined : category,
      },
    }),
  ).answers<WatchCatalogPage>({ items: optional([ITEM]), pages: 'number or 0' }),
  title: get('/api/watch/title/{kind}/{id}', titlePath).answers<WatchTitle>({
    ...ITEM,
    overview: 'text or empty',
    genres: optional(TEXTS),
    seasons: optional('number'),
    episodes: optional('number'),
    trailer: 'text or null',
  }),
  regions: get('/api/watch/regions').answers<readonly WatchRegion[]>([{ code: 'text', name: 'text' }]),
  providers: get('/api/watch/title/{kind}/{id}/providers', (kind: WatchKind, id: number, region: string) => ({
    path: { kind, id },
    query: { region },
  })).answers<WatchProviders>({
    region: 'text or empty',
    subscription: PROVIDERS,
    free: PROVIDERS,
    ads: PROVIDERS,
    rent: PROVIDERS,
    buy: PROVIDERS,
    link: 'text or empty',
  }),
  seasons: get('/api/watch/tv/{id}/seasons', (id: number) => ({ path: { id } })).answers<readonly TvSeason[]>(
    [{ number: 'number', name: 'text or empty', episodeCount: 'number or 0' }],
  ),
  episodes: get('/api/watch/tv/{id}/seasons/{season}', (id: number, season: number) => ({
    path: { id, season },
  })).answers<TvSeasonEpisodes>({
    number: 'number',
    episodes: optional([
      {
        number: 'number',
        name: 'text or empty',
        airDate: 'text or null',
        runtime: optional('number'),
        still: 'text or null',
        overview: 'text or empty',
      },
    ]),
  }),
  lists: get('/api/watch/collections').answers<readonly WatchCollectionSummary[]>([
    { ...ABOUT_LIST, count: 'number or 0' },
  ]),
  /** Returns all collections with their titles, including the watched history. */
  library: get('/api/watch/library').answers<readonly WatchCollection[]>([LIST]),
  list: get('/api/watch/collections/{collectionId}', collectionPath).answers<WatchCollection>(LIST),
  shared: get('/api/watch/shared/{token}', tokenPath).answers<SharedWatchCollection>({
    ...ABOUT_LIST,
    ownerName: 'name',
    entries: optional([ENTRY]),
  }),
  bookmarks: get('/api/watch/bookmarks').answers<readonly WatchBookmark[]>([
    { token: 'text', name: 'text or empty', ownerName: 'name', count: 'number or 0' },
  ]),
  watched: put('/api/watch/history/{kind}/{id}', titlePath),
  removeWatched: del('/api/watch/history/{entryId}', (entryId: Opaque) => ({ path: { entryId } })),
  /** Adds missing genres to older entries. */
  refreshHistoryGenres: post('/api/watch/history/genres'),
  bookmark: put('/api/watch/bookmarks/{token}', tokenPath),
  removeBookmark: del('/api/watch/bookmarks/{token}', tokenPath),
  create: post('/api/watch/collections', (name: string, description: string) => ({
    body: { name, description, shared: false },
  })).answers<WatchCollection>(LIST),
  update: put(
    '/api/watch/collections/{collectionId}',
    (collectionId: Opaque, name: string, description: string, shared: boolean) => ({
      path: { collectionId },
      body: { name, description, shared },
    }),
  ).answers<WatchCollection>(LIST),
  remove: del('/api/watch/collections/{collectionId}', collectionPath),
  add: post(
    '/api/watch/collections/{collectionId}/entries',
    (
      collectionId: Opaque,
      kind: WatchKind,
      tmdbId: number | null,
      title: string,
      genres?: readonly string[],
    ) => ({ path: { collectionId }, body: { kind, tmdbId, title, genres } }),
  ).answers<unknown>(),
  /** Expects the whole entry, with the user's changes. */
  progress: put(
    '/api/watch/collections/{collectionId}/entries/{entryId}',
    (collectionId: Opaque, entry: WatchEntry) => ({
      path: { collectionId, entryId: entry.id },
      body: entry,
    }),
  ).answers<unknown>(),
  refreshGenres: post('/api/watch/collections/{collectionId}/genres', collectionPath).answers<unknown>(),
  removeEntry: del(
    '/api/watch/collections/{collectionId}/entries/{entryId}',
    (collectionId: Opaque, entryId: Opaque) => ({ path: { collectionId, entryId } }),
  ),
};

export type WatchHubMethods = {
  /** Posts the text in a conversation or channel. */
  ShareWatchMessage(kind: 'dm' | 'channel', targetId: string, text: string): void;
};

export type WatchHubEvents = {
  /** The library or a saved collection changed. */
  WatchChanged: [];
};
