import { useEffect, useMemo, useState } from 'react';
import { subscribeMissed } from '../hub/missed.ts';
import { combineStops } from '../listeners.ts';
import { createLoader, type LoadOptions, type LoadState } from './loader.ts';

export type LoadedData<Data> = {
  /** Undefined until loaded. The data is kept if a later request fails. */
  readonly data: Data | undefined;
  /** Why the newest request failed. Empty if it didn't. */
  readonly error: string;
  /** Resolves when the shown data is at least as new as this call, or when loading has failed. Never rejects. */
  reload(): Promise<void>;
  /** Shows the data that an action has returned. */
  replace(data: Data): void;
  /**
   * Adds more to the shown data, such as an older page. Adds nothing if the shown data has changed in the meantime.
   * Rejects if loading fails.
   */
  extend(load: (shown: Data) => Promise<Data>): Promise<void>;
  /** True if the data still belongs to the previous key. See `lingers`. */
  readonly isEarlier: boolean;
};

export type ViewSource<Data> = LoadOptions<Data> & {
  /** A number that a store increases with each change. The data is loaded again for each new number. */
  readonly version?: number;
  /** Shown until the first response. */
  readonly cached?: Data;
  /** Debounce delay, so that not every typed letter of a search starts a request. */
  readonly pauseMs?: number;
  /**
   * Keeps showing the previous key's data until the new key's response arrives, so that a list doesn't disappear with
   * every letter of a search.
   */
  readonly lingers?: boolean;
};

/**
 * Use this for server data that one view shows. If several parts of the page need it, use `createSharedData`. The data is
 * kept up to date while the view is open. `key` must contain everything that the request depends on. With another key,
 * `source` is read again, and responses for the old key are dropped. Nothing is loaded while the key is null.
 */
export function useLoaded<Data>(key: string | null, source: ViewSource<Data>): LoadedData<Data> {
  const [answer, setAnswer] = useState<LoadState<Data> & { readonly key: string | null }>();
  // biome-ignore lint/correctness/useExhaustiveDependencies: `key` contains everything that the request depends on
  const { nothing, reload, replace, start } = useMemo(() => {
    const { follow, cached, pauseMs } = source;
    const nothing: LoadState<Data> = { data: cached, error: '' };
    let isStarted = false;
    const { isOutdated, reload, replace } = createLoader(source, next => {
      if (isStarted) setAnswer(last => ({ key, ...next(last?.key === key ? last : nothing) }));
    });
    function start() {
      if (key === null) return;
      isStarted = true;
      // Delayed so that a view that closes immediately loads nothing.
      const first = setTimeout(reload, pauseMs);
      return combineStops([
        () => {
          isStarted = false;
          clearTimeout(first);
        },
        // Data that failed to load while the server was offline must not wait until the user tries again, and live data has
        // missed changes. Everything else is kept as it is, because older pages may have been added to it.
        subscribeMissed(cause => (isOutdated() || (follow && cause === 'return')) && void reload()),
        follow?.(reload),
      ]);
    }
    return { nothing, reload: async () => (isStarted ? reload() : undefined), replace, start };
  }, [key]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new version must be loaded again
  useEffect(start, [start, source.version]);

  const { data, error } = answer && answer.key === key ? answer : nothing;
  const earlier = source.lingers && key !== null && answer?.key !== key ? answer?.data : undefined;
  return {
    // Null is a valid response, for example for a game that isn't sold anywhere.
    data: data === undefined ? earlier : data,
    isEarlier: data === undefined && earlier !== undefined,
    error,
    reload,
    replace,
    async extend(more) {
      if (data === undefined) return;
      const longer = await more(data);
      setAnswer(last => (last?.key === key && last.data === data ? { ...last, data: longer } : last));
    },
  };
}
