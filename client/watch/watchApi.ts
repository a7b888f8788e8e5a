import { type WatchCollection, type WatchEntry, watchEndpoints } from '#contract/library/watch.ts';
import type { Opaque } from '#contract/opaque.ts';
import { emitWindowEvent } from '#core/page/windowEvents.ts';
import { getFailureText } from '#core/requests/failure.ts';
import { makeApi } from '#core/requests/makeApi.ts';
import { createRecordSaver } from '#core/requests/recordSaver.ts';

const calls = makeApi(watchEndpoints, () => emitWindowEvent('watch-library-changed'));

/** Returns a collection after a change of its titles, because some servers answer only with the changed title. */
async function loadAfter(change: Promise<unknown>, collectionId: Opaque): Promise<WatchCollection> {
  await change;
  return calls.list(collectionId);
}

const saveEntry = createRecordSaver(
  async (collectionId: Opaque, entryId: Opaque): Promise<WatchEntry> => {
    const { entries } = await calls.list(collectionId);
    const stored = entries.find(({ id }) => id === entryId);
    if (!stored) throw new Error('That title was removed.');
    return stored;
  },
  (entry, collectionId) => {
    // Genres are typed by hand, so some may be blank.
    const genres = entry.genres?.map(genre => genre.trim()).filter(genre => genre !== '');
    return loadAfter(calls.progress(collectionId, { ...entry, genres }), collectionId);
  },
);

type About = Pick<WatchCollection, 'name' | 'description' | 'shared'>;

const saveAbout = createRecordSaver(
  (id: Opaque): Promise<About> => calls.list(id),
  ({ name, description, shared }, id) => calls.update(id, name, description, shared),
);

type EntryId = { readonly collectionId: Opaque; readonly entryId: Opaque };

/** Requests for the watch library. Open watch screens reload after each one that may have changed something. */
export const watchApi = {
  ...calls,
  add: (...title: Parameters<typeof calls.add>) => loadAfter(calls.add(...title), title[0]),
  refreshGenres: (id: Opaque) => loadAfter(calls.refreshGenres(id), id),
  create: (name: string, description: string) => calls.create(name.trim(), description.trim()),
  /** Changes a title. The callback receives its latest version and returns the changed fields. */
  progress: ({ collectionId, entryId }: EntryId, getChanges: (stored: WatchEntry) => Partial<WatchEntry>) =>
    saveEntry(getChanges, collectionId, entryId),
  update: (id: Opaque, changes: Partial<About>) => saveAbout(() => changes, id),
};

/** Error message for a failure that has none. */
export const WATCH_FAILED = 'Watch could not complete that request. Please try again.';

export const watchErrorText = (error: unknown): string => getFailureText(error, WATCH_FAILED);
