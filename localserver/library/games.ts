/*
 * Answers requests for game artwork, search, featured lists, browsing and details from
 * `database.games`. Search and browsing share `findGames`, which filters by name, and the card
 * lists go through `createCardMaker`, which fixes the region once so that prices come out in that
 * region's currency. The order of the stored games carries meaning: best sellers come first, so
 * handlers work on copies and never sort the stored games.
 */
import {
  type GamePriceFilter,
  type GameSort,
  type gameEndpoints,
  STEAM_TAGS,
  type SteamGameCard,
  type SteamRegion,
} from '#contract/library/games.ts';
import { oneOf } from '#rules/checks.ts';
import { createTextFilter } from '#rules/text/foldText.ts';
import { Refusal } from '../checks.ts';
import type { Database } from '../database.ts';
import type { Handlers } from '../web/handlers.ts';
import type { StoredGame } from './stored.ts';

const MAX_RESULTS = 30;
const BEST_SELLERS = 8;
/** A game counts as new for this many days. */
const NEW_DAYS = 30;

/**
 * Only a missing region becomes `de`. Any other text, even an empty one, goes to the check.
 */
const regionCheck = (region = 'de') => oneOf<SteamRegion>('de', 'us', 'gb')(region, 'region');

const money: Readonly<Record<SteamRegion, Intl.NumberFormat>> = {
  de: new Intl.NumberFormat('en', { style: 'currency', currency: 'EUR' }),
  us: new Intl.NumberFormat('en', { style: 'currency', currency: 'USD' }),
  gb: new Intl.NumberFormat('en', { style: 'currency', currency: 'GBP' }),
};

/**
 * Prices are stored in cents, so 1999 in region `de` becomes €19.99. A free game has null prices
 * and gets an empty text instead of €0.00.
 */
const formatPrice = ({ prices }: StoredGame, region: SteamRegion) =>
  prices ? money[region].format(prices[region] / 100) : '';

const createCardMaker =
  (region: SteamRegion) =>
  (game: StoredGame): SteamGameCard => ({
    appId: game.appId,
    name: game.name,
    image: game.image,
    price: formatPrice(game, region),
    discount: game.discount,
    free: game.prices === null,
  });

/**
 * A free game counts as 0 here, so it comes first in `price-asc` and last in `price-desc`.
 */
const getPrice = ({ prices }: StoredGame, region: SteamRegion) => prices?.[region] ?? 0;

/** Compares two games, for each sort order. The stored games already start with the best sellers. */
const ORDERS: Readonly<
  Record<GameSort, (one: StoredGame, other: StoredGame, region: SteamRegion) => number>
> = {
  // Sorting is stable, so a constant 0 keeps the best-seller order. Ties in the other orders also
  // stay in that order.
  popular: () => 0,
  'price-asc': (one, other, region) => getPrice(one, region) - getPrice(other, region),
  'price-desc': (one, other, region) => getPrice(other, region) - getPrice(one, region),
  reviews: (one, other) => (other.reviews ?? 0) - (one.reviews ?? 0),
  // Unreleased games have a negative age and come first: -5, then 0, then 12.
  newest: (one, other) => one.age - other.age,
};

const PRICES: Readonly<Record<GamePriceFilter, (game: StoredGame) => boolean>> = {
  all: () => true,
  free: ({ prices }) => prices === null,
  sale: ({ discount }) => discount > 0,
};

function findGames({ games }: Database, query = ''): readonly StoredGame[] {
  const finds = createTextFilter(query);
  return [...games.values()].filter(({ name }) => finds(name));
}

export const gameHandlers = {
  gameArt({ database, query }) {
    // The name is lowercased before the lookup, so only lowercase keys can match. An unknown name
    // gives null fields, not a 404.
    const game = database.games.get((query.name ?? '').toLowerCase());
    return { appId: game?.appId ?? null, image: game?.icon ?? null };
  },

  gameSearch: ({ database, query }) =>
    findGames(database, query.q)
      .slice(0, MAX_RESULTS)
      .map(createCardMaker(regionCheck(query.region))),

  gameFeatured({ database, query }) {
    const games = [...database.games.values()];
    if (games.length === 0) return {};
    const toCard = createCardMaker(regionCheck(query.region));
    // `filter` makes a new array, so this sort leaves `games` in best-seller order for the slices
    // below. Ages 0 to 30 count as new, and unreleased games are left out.
    const newest = games
      .filter(({ age }) => age >= 0 && age <= NEW_DAYS)
      .sort((one, other) => one.age - other.age);
    // Specials start after the first eight games, so no game is both a top seller and a special.
    // New releases can repeat games from either list.
    return {
      topSellers: games.slice(0, BEST_SELLERS).map(toCard),
      specials: games.slice(BEST_SELLERS).filter(PRICES.sale).map(toCard),
      newReleases: newest.map(toCard),
    };
  },

  gameBrowse({ database, query }) {
    const region = regionCheck(query.region);
    const price = oneOf<GamePriceFilter>('all', 'free', 'sale')(query.price, 'price');
    const sort = oneOf<GameSort>(
      'popular',
      'price-asc',
      'price-desc',
      'reviews',
      'newest',
    )(query.sort, 'sort');
    const genre = STEAM_TAGS.find(([id]) => id === query.genre)?.[1];
    // The cut to 30 comes after sorting. Done earlier, `price-asc` would show the cheapest of the
    // first 30 matches instead of the cheapest of all.
    return findGames(database, query.q)
      .filter(game => PRICES[price](game) && (!query.genre || game.genres.includes(genre ?? '')))
      .sort((one, other) => ORDERS[sort](one, other, region))
      .slice(0, MAX_RESULTS)
      .map(createCardMaker(region));
  },

  gameDetails({ database, query }) {
    const region = regionCheck(query.region);
    const game = [...database.games.values()].find(({ appId }) => appId === Number(query.appId));
    if (!game) throw new Refusal(404, "This game isn't in the store.");
    // Named fields are held back or converted, and everything left in `details` is sent. A field
    // added to `StoredGame` therefore reaches clients unless it is also named here.
    const { appId, slug, icon, image, hero, prices, age, ...details } = game;
    return {
      ...details,
      headerImage: hero,
      price: formatPrice(game, region),
      isFree: prices === null,
      comingSoon: age < 0,
    };
  },
} satisfies Handlers<typeof gameEndpoints>;
