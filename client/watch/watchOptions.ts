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

/** Each status with its label, in the order in which they are offered. */
export const WATCH_STATUSES: readonly (readonly [WatchStatus, string])[] = [
  ['planned', 'Want to watch'],
  ['watching', 'Watching'],
  ['finished', 'Watched'],
  ['paused', 'On hold'],
  ['dropped', 'Dropped'],
];

/** The same for one title in every collection. A title that was typed in is only itself. */
export const watchEntryKey = ({ id, kind, tmdbId }: Pick<WatchEntry, 'id' | 'kind' | 'tmdbId'>): string =>
  tmdbId === null ? String(id) : `${kind}:${tmdbId}`;

/** What a list of titles shows, and how. */
export type WatchFilters = {
  readonly query: string;
  readonly kind: 'all' | WatchKind;
  /** Empty for all, `__none` for titles without any. */
  readonly genre: string;
  readonly status: 'all' | WatchStatus;
  readonly sort: 'recent' | 'title' | 'rating' | 'year';
  /** By genre. */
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
