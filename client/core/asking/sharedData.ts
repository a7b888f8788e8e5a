import { create } from 'zustand';
import { createBackoff } from '../backoff.ts';
import { subscribeMissed } from '../hub/missed.ts';
import { combineStops } from '../listeners.ts';
import { indexById } from '../records/byId.ts';
import { reuseEqualItems, reuseIfEqual } from '../records/equalRecords.ts';
import { createLoader, type LoadOptions, type LoadState } from './loader.ts';

/** Pause before the first new try. */
export const MISSING_AGAIN_MS = 5_000;

/** Loads again for as long as the newest answer is missing. Gives the function that ends it. */
export function reloadWhileMissing(isMissing: () => boolean, load: () => Promise<void>): () => void {
  const tries = createBackoff(MISSING_AGAIN_MS);
  void (async () => {
    for (;;) {
      await tries.pause();
      // One after the other: only the newest load counts, so another would make a slow answer worthless.
      if (isMissing()) await load();
      else tries.reset();
    }
  })();
  return tries.stop;
}

/**
 * Server data that the whole page shares, whatever is on screen. From `start` to its end it is loaded again whenever it may
 * have changed, and for as long as loading fails; then it is dropped. Call `forget` before `load` comes to ask for
 * something else, such as another server's events, so that a late answer is not taken for the new one.
 */
export function createSharedData<Data>({ keep = reuseIfEqual, follow, ...source }: LoadOptions<Data>) {
  const store = create<LoadState<Data>>()(() => ({ data: undefined, error: '' }));
  const { isOld, ...asked } = createLoader({ ...source, keep }, store.setState);
  return {
    ...asked,
    /** Also a hook, like every store. */
    store,
    now: () => store.getState().data,
    /** Shows at once what an action has changed. As long as nothing is known, that is asked for instead. Never fails. */
    async change(edit: (known: Data) => Data): Promise<void> {
      const { data } = store.getState();
      if (data === undefined) await asked.reload();
      else asked.replace(edit(data));
    },
    start(): () => void {
      void asked.reload();
      return combineStops([
        asked.forget,
        // After a mere sleep, the events of that time still arrive.
        subscribeMissed(cause => (cause !== 'sleep' || isOld()) && void asked.reload()),
        reloadWhileMissing(isOld, asked.reload),
        follow?.(asked.reload),
      ]);
    },
  };
}

const NONE: readonly never[] = [];

/** The same for a list of records. `items` and the hooks take one that is not loaded yet for an empty one. */
export function createSharedList<Item extends { readonly id: string }>(source: LoadOptions<readonly Item[]>) {
  const list = createSharedData<readonly Item[]>({ keep: reuseEqualItems, ...source });
  const itemsOf = ({ data = NONE }: LoadState<readonly Item[]>) => data;
  return {
    ...list,
    items: () => itemsOf(list.store.getState()),
    useItems: () => list.store(itemsOf),
    useItem: (id: string | null | undefined) => list.store(shown => indexById(itemsOf(shown)).get(id ?? '')),
  };
}
