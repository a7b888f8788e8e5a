import type { WatchBookmark, WatchCollection } from '#contract/library/watch.ts';
import { keepEqual, keepSame } from '#core/sameRecords.ts';
import { watchApi } from '../watchApi.ts';
import { type Live, type Source, useLive } from './useLive.ts';

/** A title whose record is the same need not be drawn again, whatever else has changed in its collection. */
export function keepTitles(known: WatchCollection | null, loaded: WatchCollection): WatchCollection {
  if (!known) return loaded;
  const entries = keepSame(known.entries, loaded.entries);
  return keepEqual(known, { ...loaded, entries });
}

function keepCollections(known: readonly WatchCollection[], loaded: readonly WatchCollection[]) {
  const before = new Map(known.map(collection => [collection.id, collection]));
  return loaded.map(collection => keepTitles(before.get(collection.id) ?? null, collection));
}

const LIBRARY: Source<readonly WatchCollection[]> = {
  none: [],
  load: watchApi.library,
  keep: keepCollections,
};
const BOOKMARKS: Source<readonly WatchBookmark[]> = { none: [], load: watchApi.bookmarks, keep: keepEqual };

export type WatchLibrary = Omit<Live<unknown>, 'data' | 'replace'> & {
  readonly collections: readonly WatchCollection[];
};

/** Every collection of the user with its titles, and what they have seen. */
export function useWatchLibrary(): WatchLibrary {
  const { data: collections, ...rest } = useLive(LIBRARY);
  return { collections, ...rest };
}

/** The collections of others that the user saved. */
export function useWatchBookmarks(enabled = true) {
  const { data: bookmarks, ...rest } = useLive(BOOKMARKS, enabled);
  return { bookmarks, ...rest };
}
