import type { WatchCategory, WatchEntry, WatchKind, WatchStatus } from '#contract/library/watch.ts';

export const WATCH_CATEGORIES: readonly {
  readonly id: WatchCategory;
  readonly label: string;
  readonly description: string;
}[] = [
  { id: 'all', label: 'Everything', description: '' },
  { id: 'k-drama', label: 'K-drama', description: 'Drama TV shows from South Korea.' },
  {
    id: 'indian-drama',
    label: 'Indian drama',
    description: 'Drama TV shows from India, across all original languages.',
  },
  { id: 'pakistani-drama', label: 'Pakistani drama', description: 'Drama TV shows from Pakistan.' },
  { id: 'c-drama', label: 'C-drama', description: 'Drama TV shows from China.' },
  { id: 'j-drama', label: 'J-drama', description: 'Drama TV shows from Japan.' },
  { id: 'thai-drama', label: 'Thai drama', description: 'Drama TV shows from Thailand.' },
  {
    id: 'anime',
    label: 'Anime',
    description: 'Japanese-origin animation. Switch Type for anime movies or TV shows.',
  },
];

/** Statuses with their labels, in the order of the menus. */
export const WATCH_STATUSES: readonly { readonly value: WatchStatus; readonly text: string }[] = [
  { value: 'planned', text: 'Want to watch' },
  { value: 'watching', text: 'Watching' },
  { value: 'finished', text: 'Watched' },
  { value: 'paused', text: 'On hold' },
  { value: 'dropped', text: 'Dropped' },
];

/**
 * Returns a key that is the same for a title in every collection. Titles that were added manually have a key of their own.
 */
export const watchEntryKey = ({ id, kind, tmdbId }: Pick<WatchEntry, 'id' | 'kind' | 'tmdbId'>): string =>
  tmdbId === null ? String(id) : `${kind}:${tmdbId}`;

export type WatchFilters = {
  readonly query: string;
  readonly kind: 'all' | WatchKind;
  /** Empty for all genres, `__none` for titles without any. */
  readonly genre: string;
  readonly status: 'all' | WatchStatus;
  readonly sort: 'recent' | 'title' | 'rating' | 'year';
  readonly group: boolean;
};

export const defaultWatchFilter = (): WatchFilters => ({
  query: '',
  kind: 'all',
  genre: '',
  status: 'all',
  sort: 'recent',
  group: false,
});
