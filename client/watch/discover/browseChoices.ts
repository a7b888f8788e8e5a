/*
 * Defines the browse choices and the pure functions that derive new choices, sort options and a
 * heading from them. chooseCategory and chooseKind keep the combination valid: they don't leave
 * films selected with a category that has none, and they clear the genre and return to page 1.
 */
import type { WatchCategory, WatchKind, WatchSort } from '#contract/library/watch.ts';

export type BrowseChoices = {
  readonly kind: WatchKind;
  readonly category: WatchCategory;
  /** As typed, including spaces at the ends. */
  readonly text: string;
  /** ID of a genre. Empty for all genres. */
  readonly genre: string;
  /**
   * Sorting by date has a different value for films than for shows, so it can't be carried over to
   * the other kind.
   */
  readonly sort: WatchSort;
  readonly page: number;
};

export const DEFAULT_CHOICES: BrowseChoices = {
  kind: 'movie',
  category: 'all',
  text: '',
  genre: '',
  sort: 'popularity.desc',
  page: 1,
};

/** Anime is the only category that also has films. */
const hasMovies = (category: WatchCategory) => category === 'all' || category === 'anime';

/**
 * Keeps the sort unless the kind has to change. Choosing 'k-drama' while on films gives 'tv' with
 * the popularity sort; while on shows, 'vote_average.desc' would stay.
 */
export function chooseCategory(choices: BrowseChoices, category: WatchCategory): BrowseChoices {
  const next: BrowseChoices = { ...choices, category, genre: '', page: 1 };
  if (hasMovies(category) || choices.kind === 'tv') return next;
  return { ...next, kind: 'tv', sort: 'popularity.desc' };
}

/**
 * Going to films turns 'k-drama' into 'all' but leaves 'anime' alone.
 */
export const chooseKind = (choices: BrowseChoices, kind: WatchKind): BrowseChoices => ({
  ...choices,
  kind,
  category: kind === 'movie' && !hasMovies(choices.category) ? 'all' : choices.category,
  genre: '',
  sort: 'popularity.desc',
  page: 1,
});

export const getSorts = (kind: WatchKind) =>
  [
    { value: 'popularity.desc', text: 'Popular now' },
    { value: 'vote_average.desc', text: 'Top rated' },
    {
      value: kind === 'movie' ? 'primary_release_date.desc' : 'first_air_date.desc',
      text: 'Newest releases',
    },
  ] as const satisfies readonly { value: WatchSort; text: string }[];

const SORT_TITLES: Readonly<Record<WatchSort, string>> = {
  'popularity.desc': 'Popular right now',
  'vote_average.desc': 'Crowd favourites',
  'primary_release_date.desc': 'New arrivals',
  'first_air_date.desc': 'New arrivals',
};

/**
 * Expects a trimmed query, since even a single space would give the search heading. The category
 * name is ignored for 'all'.
 */
export function getResultTitle(
  { category, sort }: BrowseChoices,
  query: string,
  categoryName: string,
): string {
  if (query) return `Results for “${query}”`;
  return category === 'all' ? SORT_TITLES[sort] : `${categoryName} · ${SORT_TITLES[sort]}`;
}
