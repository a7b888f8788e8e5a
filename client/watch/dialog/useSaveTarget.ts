import { useState } from 'react';
import type { WatchCollectionSummary, WatchEntry, WatchKind } from '#contract/library/watch.ts';
import type { Opaque } from '#contract/opaque.ts';
import { keepSame } from '#core/sameRecords.ts';
import { type Source, useLive } from '../library/useLive.ts';
import { watchApi } from '../watchApi.ts';

const LISTS: Source<readonly WatchCollectionSummary[]> = { none: [], load: watchApi.lists, keep: keepSame };

export const NEW_COLLECTION = '';

export type TitleToSave = {
  readonly kind: WatchKind;
  /** Null for a title that somebody typed in. */
  readonly tmdbId: number | null;
  readonly title: string;
  readonly genres?: readonly string[];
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
  const lists = useLive(LISTS);
  const [picked, setPicked] = useState<string>();
  const [name, setName] = useState('');
  const isThere = picked === NEW_COLLECTION || lists.data.some(({ id }) => `${id}` === picked);
  const chosen = (isThere ? picked : undefined) ?? `${lists.data[0]?.id ?? NEW_COLLECTION}`;

  async function collectionId(): Promise<Opaque> {
    const known = lists.data.find(({ id }) => `${id}` === chosen);
    if (known) return known.id;
    const { id, ...made } = await watchApi.create(name.trim() || 'My watchlist', '');
    lists.replace([...lists.data, { id, name: made.name, description: '', shared: false, count: 0 }]);
    setPicked(`${id}`);
    return id;
  }

  /** A title of the catalogue stands in a collection once. */
  async function save({ kind, tmdbId, title, genres }: TitleToSave): Promise<Saved> {
    const id = await collectionId();
    const isIt = (entry: WatchEntry) => tmdbId !== null && entry.kind === kind && entry.tmdbId === tmdbId;
    const there = (await watchApi.list(id)).entries.find(isIt);
    if (there) return { collectionId: id, entry: there, wasThere: true };
    const { entries } =
      tmdbId === null
        ? await watchApi.addTyped(id, kind, title, genres ?? [])
        : await watchApi.add(id, kind, tmdbId, title, genres);
    return { collectionId: id, entry: entries.find(isIt), wasThere: false };
  }
  // Before the collections are known, saving would make another one beside them.
  const isReady = !lists.loading && !(lists.error && lists.data.length === 0);
  return { lists, isReady, chosen, choose: setPicked, name, setName, save };
}

export type SaveTarget = ReturnType<typeof useSaveTarget>;
