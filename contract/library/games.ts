import { get } from '../endpoint.ts';
import { optional, TEXTS } from '../model.ts';

/** The country whose Steam prices are shown. */
export type SteamRegion = 'us' | 'gb' | 'de';

/** The result of looking up a game or an app by its name. */
export type GameArtLookup = { readonly appId: number | null; readonly image: string | null };

export type SteamGameCard = {
  readonly appId: number;
  readonly name: string;
  /** Can be empty. */
  readonly image: string;
  /** Formatted in the region's currency. Can be empty. */
  readonly price: string;
  /** In per cent. 0 if there is none. */
  readonly discount: number;
  readonly free: boolean;
};

/** Lists that Steam didn't send are missing. */
export type FeaturedGames = {
  readonly topSellers?: readonly SteamGameCard[];
  readonly specials?: readonly SteamGameCard[];
  readonly newReleases?: readonly SteamGameCard[];
};

export type GamePriceFilter = 'all' | 'free' | 'sale';
export type GameSort = 'popular' | 'price-asc' | 'price-desc' | 'reviews' | 'newest';

/** The genres and tags for browsing games: Steam's ids, with their names. */
export const STEAM_TAGS = [
  ['19', 'Action'],
  ['21', 'Adventure'],
  ['122', 'RPG'],
  ['492', 'Indie'],
  ['9', 'Strategy'],
  ['599', 'Simulation'],
  ['597', 'Casual'],
  ['699', 'Racing'],
  ['493', 'Early access'],
  ['3834', 'Exploration'],
  ['1667', 'Horror'],
  ['1695', 'Open world'],
] as const;

type GameTrailer = {
  readonly name: string;
  readonly thumbnail: string;
  /** Address of an HLS stream. */
  readonly hls: string;
};

export type GameDetails = {
  readonly name: string;
  readonly headerImage: string;
  readonly trailers?: readonly GameTrailer[];
  readonly screenshots: readonly string[];
  readonly isFree: boolean;
  readonly price: string;
  readonly discount: number;
  readonly metacritic: number | null;
  readonly comingSoon: boolean;
  readonly shortDescription: string;
  readonly genres: readonly string[];
  readonly features: readonly string[];
  readonly releaseDate: string;
  readonly developers: readonly string[];
  readonly publishers: readonly string[];
  readonly windows: boolean;
  readonly mac: boolean;
  readonly linux: boolean;
  readonly reviews: number | null;
  readonly website: string;
};

const CARD = {
  appId: 'number',
  name: 'text',
  image: 'text or empty',
  price: 'text or empty',
  discount: 'number or 0',
} as const;
const CARDS = optional([CARD]);
const WORDS = optional(TEXTS);

export const gameEndpoints = {
  gameArt: get('/api/game-art', (name: string) => ({ query: { name } })).answers<GameArtLookup>({
    appId: optional('number'),
    image: 'text or null',
  }),
  gameSearch: get('/api/game-search', (q: string, region: SteamRegion = 'de') => ({
    query: { q, region },
  })).answers<readonly SteamGameCard[]>([CARD]),
  gameFeatured: get('/api/game-featured', (region: SteamRegion = 'de') => ({
    query: { region },
  })).answers<FeaturedGames>({ topSellers: CARDS, specials: CARDS, newReleases: CARDS }),
  /** `genre` is the id of a Steam tag, or empty for all. */
  gameBrowse: get(
    '/api/game-browse',
    (q: string, region: SteamRegion, genre: string, price: GamePriceFilter, sort: GameSort) => ({
      query: { q, region, genre, price, sort },
    }),
  ).answers<readonly SteamGameCard[]>([CARD]),
  gameDetails: get('/api/game-details', (appId: number, region: SteamRegion = 'de') => ({
    query: { appId, region },
  })).answers<GameDetails>({
    name: 'text',
    headerImage: 'text or empty',
    trailers: optional([{ name: 'text or empty', thumbnail: 'text or empty', hls: 'text' }]),
    screenshots: WORDS,
    price: 'text or empty',
    discount: 'number or 0',
    metacritic: optional('number'),
    shortDescription: 'text or empty',
    genres: WORDS,
    features: WORDS,
    releaseDate: 'text or empty',
    developers: WORDS,
    publishers: WORDS,
    reviews: optional('number'),
    website: 'text or empty',
  }),
};
