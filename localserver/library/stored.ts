import type { GameDetails, SteamRegion } from '#contract/library/games.ts';
import type {
  TvSeason,
  TvSeasonEpisodes,
  WatchBookmark,
  WatchCategory,
  WatchEntry,
  WatchTitle,
} from '#contract/library/watch.ts';

/** A title in the watch catalog, with the fields that it is searched and sorted by. */
export type CatalogTitle = WatchTitle & {
  readonly category: WatchCategory;
  /** `YYYY-MM-DD`. */
  readonly released: string;
  readonly popularity: number;
  /** The seasons of a show, each with its episodes. */
  readonly parts: readonly (TvSeason & TvSeasonEpisodes)[];
};

/** A list of titles that someone has put together, newest last. */
export type StoredWatchCollection = {
  readonly id: string;
  name: string;
  description: string;
  /** Token of the link that opens the collection for everyone. Null if it isn't shared. */
  shareToken: string | null;
  readonly entries: WatchEntry[];
};

export type StoredWatchLibrary = {
  readonly collections: StoredWatchCollection[];
  readonly history: StoredWatchCollection;
  /** Other people's collections by token, as they were when last loaded. */
  readonly bookmarks: Map<string, WatchBookmark>;
};

export type StoredGame = Omit<GameDetails, 'headerImage' | 'price' | 'isFree' | 'comingSoon'> & {
  readonly appId: number;
  /** Prefix of the game's picture files. */
  readonly slug: string;
  readonly image: string;
  /** A screenshot if there is one, or else another large picture. */
  readonly hero: string;
  /** A square picture if there is one, or else the store picture. */
  readonly icon: string;
  /** In cents. Null if the game is free. */
  readonly prices: Readonly<Record<SteamRegion, number>> | null;
  /** Days since the game's release. Negative if it isn't out yet. */
  readonly age: number;
};
