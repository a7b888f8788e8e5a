import { create } from 'zustand';
import { createBackoff } from '../backoff.ts';
import { subscribeMissed } from '../hub/missed.ts';
import { combineStops } from '../listeners.ts';
import { indexById } from '../records/byId.ts';
import { reuseEqualItems, reuseIfEqual } from '../records/equalRecords.ts';
import { createLoader, type LoadOptions, type LoadState } from './loader.ts';

/** Pause before the first retry. */
export const FIRST_RETRY_MS = 5_000;

/** Calls `load` repeatedly while `isMissing` returns true. Returns a function that stops it. */
export function reloadWhileMissing(isMissing: () => boolean, load: () => Promise<void>): () => void {
  const pauses = createBackoff(FIRST_RETRY_MS);
  void (async () => {
    for (;;) {
      await pauses.pause();
      // Waits for each request, because only the newest response counts: another request would make
      // a slow response worthless.
      if (isMissing()) await load();
      else pauses.reset();
    }
  })();
  return pauses.stop;
}

/**
 * Use this for server data that several parts of the page share. Use `useLoaded` for data that one view shows. After
 * `start`, the data is loaded again whenever it may have changed, and retried if loading fails. The function that `start`
 * returns stops this and drops the data. Call `forget` before `load` starts to request something else, such as another
 * server's events, so that an old response doesn't show up there.
 */
export function createSharedData<Data>({ merge = reuseIfEqual, follow, ...source }: LoadOptions<Data>) {
  const store = create<LoadState<Data>>()(() => ({ data: undefined, error: '' }));
  const { isOutdated, ...loader } = createLoader({ ...source, merge }, store.setState);
  return {
    ...loader,
    /** Can also be used as a hook, like every store. */
    store,
    now: () => store.getState().data,
    /** Shows a change immediately after an action. If nothing is loaded yet, loads the data instead. Never rejects. */
    async change(edit: (shown: Data) => Data): Promise<void> {
      const { data } = store.getState();
      if (data === undefined) await loader.reload();
      else loader.replace(edit(data));
    },
    start(): () => void {
      void loader.reload();
      return combineStops([
        loader.forget,
        // A sleep alone is no reason to load again: if the connection has survived it, the events
        // of that time still arrive.
        subscribeMissed(cause => (cause !== 'sleep' || isOutdated()) && void loader.reload()),
        reloadWhileMissing(isOutdated, loader.reload),
        follow?.(loader.reload),
      ]);
    },
  };
}

const NONE: readonly never[] = [];

/** Like `createSharedData`, for a list of records. `items` and the hooks return an empty list until it is loaded. */
export function createSharedList<Item extends { readonly id: string }>(source: LoadOptions<readonly Item[]>) {
  const list = createSharedData<readonly Item[]>({ merge: reuseEqualItems, ...source });
  const getItems = ({ data = NONE }: LoadState<readonly Item[]>) => data;
  return {
    ...list,
    items: () => getItems(list.store.getState()),
    useItems: () => list.store(getItems),
    useItem: (id: string | null | undefined) => list.store(shown => indexById(getItems(shown)).get(id ?? '')),
  };
}
