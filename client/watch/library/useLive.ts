import { useCallback, useEffect, useRef, useState } from 'react';
import { latestOnly } from '#core/async.ts';
import { together } from '#core/listeners.ts';
import { watchErrorText } from '../watchApi.ts';
import { followWatchChanges } from './followWatchChanges.ts';

export type Live<Data> = {
  readonly data: Data;
  /** Until the first answer or failure. */
  readonly loading: boolean;
  /** Why the newest load failed. What was loaded before stays. */
  readonly error: string;
  reload(): Promise<void>;
  /** Takes over what an action has answered. */
  replace(data: Data): void;
};

export type Source<Data> = {
  readonly none: Data;
  load(): Promise<Data>;
  /** What changed, among the objects already known. */
  keep(known: Data, loaded: Data): Data;
};

/** A view's own copy of something on the server, kept up to date while it is shown. */
export function useLive<Data>({ none, load, keep }: Source<Data>, enabled = true): Live<Data> {
  const [state, setState] = useState({ data: none, loading: enabled, error: '' });
  const [begin] = useState(latestOnly);
  const loads = useRef(0);
  const reload = useCallback(async () => {
    if (!enabled) return;
    const isLatest = begin();
    loads.current += 1;
    try {
      const loaded = await load();
      if (isLatest()) setState(({ data }) => ({ data: keep(data, loaded), loading: false, error: '' }));
    } catch (failure) {
      if (isLatest()) setState(({ data }) => ({ data, loading: false, error: watchErrorText(failure) }));
    } finally {
      loads.current -= 1;
    }
  }, [enabled, begin, load, keep]);

  useEffect(() => {
    if (!enabled) return;
    // Whoever is gone again within the same moment has asked for nothing.
    const first = setTimeout(reload);
    return together([() => clearTimeout(first), followWatchChanges(reload), begin]);
  }, [enabled, reload, begin]);
  const replace = useCallback(
    (data: Data) => {
      begin();
      setState(({ data: known }) => ({ data: keep(known, data), loading: false, error: '' }));
      // What is being loaded may not know of the action, but of what others have done since.
      if (loads.current > 0) void reload();
    },
    [begin, keep, reload],
  );
  return { ...state, reload, replace };
}
