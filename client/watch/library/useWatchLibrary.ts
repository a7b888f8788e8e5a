import type {
  WatchBookmark,
  WatchCollection,
  WatchCollectionSummary,
  WatchEntry,
} from '#contract/library/watch.ts';
import { type LoadedData, useLoaded, type ViewSource } from '#core/loading/useLoaded.ts';
import { reuseEqualItems, reuseIfEqual } from '#core/records/equalRecords.ts';
import { watchApi, watchErrorText } from '../watchApi.ts';
import { followWatchChanges } from './followWatchChanges.ts';

/** Reuses the records of unchanged titles, so that their cards aren't rendered again. */
export function reuseTitles(known: WatchCollection, loaded: WatchCollection): WatchCollection {
  const entries = reuseEqualItems(known.entries, loaded.entries);
  return reuseIfEqual(known, { ...loaded, entries });
}

function keepCollections(known: readonly WatchCollection[], loaded: readonly WatchCollection[]) {
  const before = new Map(known.map(collection => [collection.id, collection]));
  return loaded.map(collection => {
    const same = before.get(collection.id);
    return same ? reuseTitles(same, collection) : collection;
  });
}

/** Options for data that reloads whenever the watch library may have changed. */
export const getLibraryOptions = <Data>(
  source: Pick<ViewSource<Data>, 'load' | 'merge' | 'cached'>,
): ViewSource<Data> => ({
  ...source,
  getErrorText: watchErrorText,
  follow: followWatchChanges,
});

const LIBRARY = getLibraryOptions<readonly WatchCollection[]>({
  load: watchApi.library,
  merge: keepCollections,
});
const BOOKMARKS = getLibraryOptions<readonly WatchBookmark[]>({
  load: watchApi.bookmarks,
  merge: reuseIfEqual,
});
const LISTS = getLibraryOptions<readonly WatchCollectionSummary[]>({
  load: watchApi.lists,
  merge: reuseEqualItems,
});

const NONE: readonly never[] = [];

/** True until the first request has succeeded or failed. */
const isLoading = ({ data, error }: LoadedData<unknown>) => data === undefined && error === '';

/** All collections of the user with their titles, including the watch history. */
export function useWatchLibrary() {
  const library = useLoaded('library', LIBRARY);
  const { data: collections = NONE, error, reload } = library;
  return {
    collections,
    loading: isLoading(library),
    error,
    reload,
    // Names what could not be loaded, because a view may also show errors from other requests.
    lead: 'Your saved titles could not be refreshed: ',
    action: 'Retry library',
  };
}

export const getWatchedTitles = (collections: readonly WatchCollection[]): readonly WatchEntry[] =>
  collections.filter(({ history }) => history).flatMap(({ entries }) => entries);

export type WatchLibrary = ReturnType<typeof useWatchLibrary>;

/** Other people's collections that the user has saved. */
export function useWatchBookmarks() {
  const saved = useLoaded('bookmarks', BOOKMARKS);
  const { data: bookmarks = NONE, error, reload } = saved;
  return { bookmarks, loading: isLoading(saved), error, reload };
}

/** The user's own collections, without their titles. */
export function useWatchLists() {
  const lists = useLoaded('lists', LISTS);
  return { ...lists, data: lists.data ?? NONE, loading: isLoading(lists) };
}
