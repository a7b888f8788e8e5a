import type { WatchCollection, WatchEntry } from '#contract/library/watch.ts';
import { getEpisodeText } from './watchTexts.ts';

export type SavedTitle = { readonly collection: WatchCollection; readonly entry: WatchEntry };

/** Returns all titles in the user's own collections, the most recently changed first. Leaves out the watch history. */
export const getLatestTitles = (collections: readonly WatchCollection[]): readonly SavedTitle[] =>
  collections
    .filter(({ history }) => !history)
    .flatMap(collection => collection.entries.map(entry => ({ collection, entry })))
    .sort(({ entry: one }, { entry: other }) =>
      one.updatedAt === other.updatedAt ? 0 : one.updatedAt < other.updatedAt ? 1 : -1,
    );

/** Returns a text like `Series · S1 E4 · in “Saturday, sofa, soup”`. */
export const getProgressText = ({ collection, entry }: SavedTitle): string =>
  [
    entry.kind === 'tv' ? 'Series' : 'Movie',
    entry.kind === 'tv' && getEpisodeText(entry),
    `in “${collection.name}”`,
  ]
    .filter(Boolean)
    .join(' · ');
