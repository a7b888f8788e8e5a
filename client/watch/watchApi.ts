import {
  type WatchCollection,
  type WatchEntry,
  type WatchKind,
  watchEndpoints,
} from '#contract/library/watch.ts';
import type { Opaque } from '#contract/opaque.ts';
import { failureText } from '#core/requests/failure.ts';
import { makeApi } from '#core/requests/makeApi.ts';
import { makeOnce } from '#core/requests/makeOnce.ts';
import { savesOver } from '#core/requests/savesOver.ts';
import { raise } from '#core/windowEvents.ts';

const calls = makeApi(watchEndpoints, () => raise('watch-library-changed'));

const saveEntry = savesOver(
  async (collectionId: Opaque, entryId: Opaque): Promise<WatchEntry> => {
    const { entries } = await calls.list(collectionId);
    const stored = entries.find(({ id }) => id === entryId);
    if (!stored) throw new Error('That title was removed.');
    return stored;
  },
  (entry, collectionId) => {
    // They are typed by hand, so some are blank.
    const genres = entry.genres?.map(genre => genre.trim()).filter(genre => genre !== '');
    return calls.progress(collectionId, { ...entry, genres });
  },
);

type About = Pick<WatchCollection, 'name' | 'description' | 'shared'>;

const saveAbout = savesOver(
  (id: Opaque): Promise<About> => calls.list(id),
  ({ name, description, shared }, id) => calls.update(id, name, description, shared),
);

const createCollection = makeOnce((name: string, description: string) => ({
  list: calls.library,
  isIt: collection => collection.name === name.trim() && !collection.history,
  send: () => calls.create(name.trim(), description.trim()),
}));

/** Titles of the catalogue stand in a collection once: the server sees to that. */
const addTyped = makeOnce(
  (collectionId: Opaque, kind: WatchKind, title: string, genres: readonly string[]) => ({
    list: async () => (await calls.list(collectionId)).entries,
    isIt: entry => entry.title === title.trim() && entry.kind === kind,
    send: () => calls.add(collectionId, kind, null, title.trim(), genres),
  }),
);

type EntryId = { readonly collectionId: Opaque; readonly entryId: Opaque };

/** The watch library on the server. Every change that succeeds has the open watch screens load again. */
export const watchApi = {
  ...calls,
  create: createCollection,
  addTyped,
  /** What of a title changes, given how it is stored by now. */
  progress: ({ collectionId, entryId }: EntryId, touched: (stored: WatchEntry) => Partial<WatchEntry>) =>
    saveEntry(touched, collectionId, entryId),
  update: (id: Opaque, changes: Partial<About>) => saveAbout(() => changes, id),
};

/** The text for a failure without words of its own. */
export const WATCH_FAILED = 'Watch could not complete that request. Please try again.';

/** Why a watch screen could not do what was asked. */
export const watchErrorText = (error: unknown): string => failureText(error, WATCH_FAILED);
