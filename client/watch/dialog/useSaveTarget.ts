import { useState } from 'react';
import type { WatchEntry, WatchKind } from '#contract/library/watch.ts';
import type { Opaque } from '#contract/opaque.ts';
import { singleFlight } from '#core/async.ts';
import { useWatchLists } from '../library/useWatchLibrary.ts';
import { useStableCallback } from '../useStableCallback.ts';
import { watchApi } from '../watchApi.ts';

export const NEW_COLLECTION = '';

export type TitleToSave = {
  readonly kind: WatchKind;
  /** Null for a title that was added manually. */
  readonly tmdbId: number | null;
  readonly title: string;
  readonly genres?: readonly string[] | null;
};

type Saved = {
  readonly collectionId: Opaque;
  /** Undefined for a title that was added manually, because several can have the same name. */
  readonly entry?: WatchEntry;
  /** True if the title was already in the collection. The progress in it doesn't change. */
  readonly wasSaved: boolean;
};

/** The collection that titles are saved to: the first one, until the user chooses another or a new one. */
export function useSaveTarget() {
  const lists = useWatchLists();
  const [picked, setPicked] = useState<string>();
  const [name, setName] = useState('');
  const getChosen = (all: typeof lists.data) => {
    const isThere = picked === NEW_COLLECTION || all.some(({ id }) => `${id}` === picked);
    return (isThere ? picked : undefined) ?? `${all[0]?.id ?? NEW_COLLECTION}`;
  };
  const isReady = !lists.loading && !(lists.error && lists.data.length === 0);

  const findCollection = useStableCallback(async (): Promise<Opaque> => {
    // Load the collections first if necessary, or saving would create a new collection although there is one.
    const all = isReady ? lists.data : await watchApi.lists();
    if (!isReady) lists.replace(all);
    const known = all.find(({ id }) => `${id}` === getChosen(all));
    if (known) return known.id;
    const { id, ...made } = await watchApi.create(name.trim() || 'My watchlist', '');
    lists.replace([...all, { id, name: made.name, description: '', shared: false, count: 0 }]);
    setPicked(`${id}`);
    setName('');
    return id;
  });
  // If several titles are saved at the same time, only one new collection is created for them.
  const [collectionId] = useState(() => singleFlight(findCollection));

  /** Saves a title. A title from the catalogue is added to a collection only once. */
  async function save(titleToSave: TitleToSave): Promise<Saved> {
    const { kind, tmdbId, title, genres } = titleToSave;
    const id = await collectionId();
    if (tmdbId === null) {
      await watchApi.add(id, kind, null, title, genres ?? []);
      return { collectionId: id, wasSaved: false };
    }
    const isSameTitle = (entry: WatchEntry) => entry.kind === kind && entry.tmdbId === tmdbId;
    const existing = (await watchApi.list(id)).entries.find(isSameTitle);
    if (existing) return { collectionId: id, entry: existing, wasSaved: true };
    const { entries } = await watchApi.add(id, kind, tmdbId, title, genres ?? []);
    return { collectionId: id, entry: entries.find(isSameTitle), wasSaved: false };
  }
  return {
    lists,
    isReady,
    chosen: getChosen(lists.data),
    choose: setPicked,
    name,
    setName,
    save,
  };
}

export type SaveTarget = ReturnType<typeof useSaveTarget>;
