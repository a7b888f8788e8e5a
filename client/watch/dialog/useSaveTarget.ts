import { useState } from 'react';
import type { WatchEntry, WatchKind } from '#contract/library/watch.ts';
import type { Opaque } from '#contract/opaque.ts';
import { singleFlight } from '#core/async.ts';
import { newWriting, type Writing } from '#core/requests/makeOnce.ts';
import { useEdit } from '#parts/forms/useEdit.ts';
import { useWatchLists } from '../library/useWatchLibrary.ts';
import { useSteady } from '../useSteady.ts';
import { watchApi } from '../watchApi.ts';

export const NEW_COLLECTION = '';

export type TitleToSave = {
  readonly kind: WatchKind;
  /** Null for a title that somebody typed in. */
  readonly tmdbId: number | null;
  readonly title: string;
  readonly genres?: readonly string[] | null;
};

type Saved = {
  readonly collectionId: Opaque;
  /** Undefined for a title that was typed in: several may have the same name. */
  readonly entry?: WatchEntry;
  /** It was there before, and keeps its progress. */
  readonly wasThere: boolean;
};

/** Into which collection titles are saved: the first one, until another or a new one is chosen. */
export function useSaveTarget() {
  const lists = useWatchLists();
  const [picked, setPicked] = useState<string>();
  const { fields, written, edit, save: saveName } = useEdit('collection for a title', { name: '' });
  const { name } = fields;
  /** By title, for those that were typed in: each press adds one, unless it is not known what the last one did. */
  const [unanswered] = useState(() => new Map<string, Writing>());
  const chosenOf = (all: typeof lists.data) => {
    const isThere = picked === NEW_COLLECTION || all.some(({ id }) => `${id}` === picked);
    return (isThere ? picked : undefined) ?? `${all[0]?.id ?? NEW_COLLECTION}`;
  };
  const isReady = !lists.loading && !(lists.error && lists.data.length === 0);

  const findCollection = useSteady(async (): Promise<Opaque> => {
    // Before the collections are known, saving would make another one beside them.
    const all = isReady ? lists.data : await watchApi.lists();
    if (!isReady) lists.replace(all);
    const known = all.find(({ id }) => `${id}` === chosenOf(all));
    if (known) return known.id;
    const { id, ...made } = await saveName(() => watchApi.create(written, name.trim() || 'My watchlist', ''));
    lists.replace([...all, { id, name: made.name, description: '', shared: false, count: 0 }]);
    setPicked(`${id}`);
    return id;
  });
  // Titles that are saved at once share the collection that is made for them.
  const [collectionId] = useState(() => singleFlight(findCollection));

  /** A title of the catalogue stands in a collection once. */
  async function save(wanted: TitleToSave): Promise<Saved> {
    const { kind, tmdbId, title, genres } = wanted;
    const id = await collectionId();
    if (tmdbId === null) {
      const written = unanswered.get(title) ?? newWriting();
      unanswered.set(title, written);
      await watchApi.addTyped(written, id, kind, title, genres ?? []);
      unanswered.delete(title);
      return { collectionId: id, wasThere: false };
    }
    const isIt = (entry: WatchEntry) => entry.kind === kind && entry.tmdbId === tmdbId;
    const there = (await watchApi.list(id)).entries.find(isIt);
    if (there) return { collectionId: id, entry: there, wasThere: true };
    const { entries } = await watchApi.add(id, kind, tmdbId, title, genres ?? []);
    return { collectionId: id, entry: entries.find(isIt), wasThere: false };
  }
  return {
    lists,
    isReady,
    chosen: chosenOf(lists.data),
    choose: setPicked,
    name,
    setName: (next: string) => edit({ name: next }),
    save,
  };
}

export type SaveTarget = ReturnType<typeof useSaveTarget>;
