import type { WatchCollection, WatchCollectionSummary, WatchEntry } from '#contract/library/watch.ts';
import { getLatestTitles, type SavedTitle } from '../continueWatching.ts';
import { watchEntryKey } from '../watchOptions.ts';

/** Keeps only the first entry for each title. */
function removeDuplicates(titles: readonly SavedTitle[]): readonly SavedTitle[] {
  const seen = new Set<string>();
  return titles.filter(({ entry }) => {
    const key = watchEntryKey(entry);
    const isNew = !seen.has(key);
    seen.add(key);
    return isNew;
  });
}

/** Returns the titles in all of the user's collections. A title in several of them counts once, in its latest state. */
export function getShelfTitles(
  lists: readonly WatchCollectionSummary[],
  collections: readonly WatchCollection[],
): { readonly titles: readonly WatchEntry[]; readonly watching: readonly SavedTitle[] } {
  const known = new Set(lists.map(({ id }) => id));
  const latest = getLatestTitles(collections.filter(({ id }) => known.has(id)));
  return {
    titles: removeDuplicates(latest).map(({ entry }) => entry),
    watching: removeDuplicates(latest.filter(({ entry }) => entry.status === 'watching')),
  };
}

export const countWithStatus = (entries: readonly WatchEntry[], status: WatchEntry['status']): number =>
  entries.filter(entry => entry.status === status).length;
