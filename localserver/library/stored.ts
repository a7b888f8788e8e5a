import type { GameDetails, SteamRegion } from '#contract/library/games.ts';
import type {
  TvSeason,
  TvSeasonEpisodes,
  WatchBookmark,
  WatchCategory,
  WatchEntry,
  WatchTitle,
} from '#contract/library/watch.ts';

/** A title of the watch catalogue, with what it is found and sorted by. */
export type CatalogTitle = WatchTitle & {
  readonly category: WatchCategory;
  /** `YYYY-MM-DD`. */
  readonly released: string;
  readonly popularity: number;
  /** The seasons of a show, each with its episodes. */
  readonly parts: readonly (TvSeason & TvSeasonEpisodes)[];
};

/** Titles that somebody keeps together, the newest last. */
export type StoredWatchCollection = {
  readonly id: string;
  name: string;
  description: string;
  /** What opens it for everybody; null while nobody else may read it. */
  shareToken: string | null;
  readonly entries: WatchEntry[];
};

export type StoredWatchLibrary = {
  readonly collections: StoredWatchCollection[];
  /** What the person has seen. */
  readonly history: StoredWatchCollection;
  /** Collections of others by their token, each as it was when it was last read. */
  readonly bookmarks: Map<string, WatchBookmark>;
};

/** A game of the store. */
export type StoredGame = Omit<GameDetails, 'headerImage' | 'price' | 'isFree' | 'comingSoon'> & {
  readonly appId: number;
  /** How the files of its pictures begin. */
  readonly slug: string;
  readonly image: string;
  /** The same without a title, where there is one. */
  readonly hero: string;
  /** Square, where there is one. */
  readonly icon: string;
  /** In cents; null for a free game. */
  readonly prices: Readonly<Record<SteamRegion, number>> | null;
  /** Days since it came out; negative for what is still to come. */
  readonly age: number;
};
