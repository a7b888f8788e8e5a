import { type WatchCollection, type WatchEntry, watchEndpoints } from '#contract/library/watch.ts';
import type { Opaque } from '#contract/opaque.ts';
import { emitWindowEvent } from '#core/page/windowEvents.ts';
import { getFailureText } from '#core/requests/failure.ts';
import { makeApi } from '#core/requests/makeApi.ts';

const calls = makeApi(watchEndpoints, () => emitWindowEvent('watch-library-changed'));

/** Returns a collection after a change of its titles, because some servers answer only with the changed title. */
async function loadAfter(change: Promise<unknown>, collectionId: Opaque): Promise<WatchCollection> {
  await change;
  return calls.list(collectionId);
}

type About = Pick<WatchCollection, 'name' | 'description' | 'shared'>;

/** Requests for the watch library. Open watch screens reload after each one that may have changed something. */
export const watchApi = {
  ...calls,
  add: (...title: Parameters<typeof calls.add>) => loadAfter(calls.add(...title), title[0]),
  refreshGenres: (id: Opaque) => loadAfter(calls.refreshGenres(id), id),
  create: (name: string, description: string) => calls.create(name.trim(), description.trim()),
  /** Saves the whole entry, with the user's changes. */
  progress(collectionId: Opaque, entry: WatchEntry) {
    // Genres are typed by hand, so some may be blank.
    const genres = entry.genres?.map(genre => genre.trim()).filter(genre => genre !== '');
    return loadAfter(calls.progress(collectionId, { ...entry, genres }), collectionId);
  },
  update(collection: WatchCollection, changes: Partial<About>) {
    const { id, name, description, shared } = { ...collection, ...changes };
    return calls.update(id, name, description, shared);
  },
};

/** Error message for a failure that has none. */
export const WATCH_FAILED = 'Watch could not complete that request. Please try again.';

export const watchErrorText = (error: unknown): string => getFailureText(error, WATCH_FAILED);
