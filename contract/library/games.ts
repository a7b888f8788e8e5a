import { get } from '../endpoint.ts';
import { TEXTS } from '../like.ts';

/** The Steam store whose prices are shown. */
export type SteamRegion = 'us' | 'gb' | 'de';

/** What the server found for a game's or an app's name. */
export type GameArtLookup = { readonly appId: number | null; readonly image: string | null };

export type SteamGameCard = {
  readonly appId: number;
  readonly name: string;
  /** Possibly empty. */
  readonly image: string;
  /** As shown, in the region's currency; possibly empty. */
  readonly price: string;
  /** Per cent; 0 for none. */
  readonly discount: number;
  readonly free: boolean;
};

/** A list that Steam did not give is missing. */
export type FeaturedGames = {
  readonly topSellers?: readonly SteamGameCard[];
  readonly specials?: readonly SteamGameCard[];
  readonly newReleases?: readonly SteamGameCard[];
};

export type GamePriceFilter = 'all' | 'free' | 'sale';
export type GameSort = 'popular' | 'price-asc' | 'price-desc' | 'reviews' | 'newest';

/** The genres and tags that games can be browsed by: Steam's ids, with what they are called. */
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
  /** How many there are. */
  readonly reviews: number | null;
  readonly website: string;
};

const CARD = { appId: 0, name: '', image: 'text', price: 'text', discount: 'number' } as const;
const CARDS = { '?': [CARD] } as const;
const WORDS = { '?': TEXTS } as const;

export const gameEndpoints = {
  gameArt: get('/api/game-art', (name: string) => ({ query: { name } })).answers<GameArtLookup>({
    appId: { '?': 0 },
    image: '?',
  }),
  gameSearch: get('/api/game-search', (q: string, region: SteamRegion = 'de') => ({
    query: { q, region },
  })).answers<readonly SteamGameCard[]>([CARD]),
  gameFeatured: get('/api/game-featured', (region: SteamRegion = 'de') => ({
    query: { region },
  })).answers<FeaturedGames>({ topSellers: CARDS, specials: CARDS, newReleases: CARDS }),
  /** `genre` is a Steam tag id, or empty for all. */
  gameBrowse: get(
    '/api/game-browse',
    (q: string, region: SteamRegion, genre: string, price: GamePriceFilter, sort: GameSort) => ({
      query: { q, region, genre, price, sort },
    }),
  ).answers<readonly SteamGameCard[]>([CARD]),
  gameDetails: get('/api/game-details', (appId: number, region: SteamRegion = 'de') => ({
    query: { appId, region },
  })).answers<GameDetails>({
    name: '',
    headerImage: 'text',
    trailers: { '?': [{ name: 'text', thumbnail: 'text', hls: '' }] },
    screenshots: WORDS,
    price: 'text',
    discount: 'number',
    metacritic: { '?': 0 },
    shortDescription: 'text',
    genres: WORDS,
    features: WORDS,
    releaseDate: 'text',
    developers: WORDS,
    publishers: WORDS,
    reviews: { '?': 0 },
    website: 'text',
  }),
};
