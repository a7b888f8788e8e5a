import {
  type GamePriceFilter,
  type GameSort,
  STEAM_TAGS,
  type SteamRegion,
} from '#contract/library/games.ts';

export type GameSearch = {
  readonly words: string;
  readonly region: SteamRegion;
  /** ID of a Steam tag. Empty for all genres. */
  readonly genre: string;
  readonly price: GamePriceFilter;
  readonly sort: GameSort;
};

export const NO_FILTERS: Pick<GameSearch, 'genre' | 'price' | 'sort'> = {
  genre: '',
  price: 'all',
  sort: 'popular',
};

type Choices<Value extends string> = readonly { readonly value: Value; readonly text: string }[];

export const GENRES: Choices<string> = [
  { value: '', text: 'All genres' },
  ...STEAM_TAGS.map(([value, text]) => ({ value, text })),
];

export const PRICES: Choices<GamePriceFilter> = [
  { value: 'all', text: 'Any price' },
  { value: 'free', text: 'Free to play' },
  { value: 'sale', text: 'On sale' },
];

export const SORTS: Choices<GameSort> = [
  { value: 'popular', text: 'Steam relevance' },
  { value: 'price-asc', text: 'Lowest price' },
  { value: 'price-desc', text: 'Highest price' },
  { value: 'reviews', text: 'User reviews' },
  { value: 'newest', text: 'Newest releases' },
];

export const REGIONS: Choices<SteamRegion> = [
  { value: 'de', text: 'EUR · Germany' },
  { value: 'us', text: 'USD · United States' },
  { value: 'gb', text: 'GBP · United Kingdom' },
];

const MIN_QUERY_LENGTH = 2;
const TYPING_MS = 350;

export type SearchPlan = {
  /** `search` uses only the text, `browse` also uses the filters. */
  readonly kind: 'search' | 'browse';
  readonly query: string;
  /** Debounce time before the search, in milliseconds. */
  readonly waitMs: number;
};

/** Returns what to request from the store, or null for nothing. A single letter would have too many results. */
export function planSearch({ words, genre, price, sort }: GameSearch): SearchPlan | null {
  const query = words.trim();
  const isFiltered = genre !== NO_FILTERS.genre || price !== NO_FILTERS.price || sort !== NO_FILTERS.sort;
  const isQuery = query.length >= MIN_QUERY_LENGTH;
  if (!isQuery && !isFiltered) return null;
  return { kind: isFiltered ? 'browse' : 'search', query, waitMs: isQuery ? TYPING_MS : 0 };
}
