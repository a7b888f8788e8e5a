import { useCallback, useEffect, useState } from 'react';
import { latestOnly } from '#core/async.ts';
import { adminErrorText } from '../words/formats.ts';

/** So long a search waits for the next letter. */
export const SEARCH_PAUSE_MS = 250;

type Loaded<Data> = { readonly data: Data | undefined; readonly error: string };

/**
 * What a tab shows. It is asked for when the tab starts, whenever `load` is another function, and by `reload`; answers
 * to earlier questions are dropped. `load` gives nothing when the console has locked. What is there stays until there is
 * something new.
 */
export function useLoaded<Data>(load: () => Promise<Data | undefined>, pauseMs = 0) {
  const [{ data, error }, set] = useState<Loaded<Data>>({ data: undefined, error: '' });
  const [isAddingOlder, setIsAddingOlder] = useState(false);
  const [begin] = useState(latestOnly);

  const reload = useCallback(async () => {
    const isLatest = begin();
    try {
      const loaded = await load();
      if (isLatest() && loaded !== undefined) set({ data: loaded, error: '' });
    } catch (failure) {
      if (isLatest()) set(shown => ({ ...shown, error: adminErrorText(failure) }));
    }
  }, [load, begin]);

  useEffect(() => {
    const timer = setTimeout(reload, pauseMs);
    return () => {
      clearTimeout(timer);
      // Whatever is still on its way answers a question that nobody asks any more.
      begin();
    };
  }, [reload, pauseMs, begin]);

  /** Adds the next page to what is shown, unless that has changed meanwhile. */
  async function addOlder(loadOlder: (shown: Data) => Promise<Data | undefined>) {
    if (data === undefined || isAddingOlder) return;
    const change = (next: Partial<Loaded<Data>>) =>
      set(shown => (shown.data === data ? { ...shown, ...next } : shown));
    setIsAddingOlder(true);
    try {
      const longer = await loadOlder(data);
      if (longer !== undefined) change({ data: longer, error: '' });
    } catch (failure) {
      change({ error: adminErrorText(failure) });
    }
    setIsAddingOlder(false);
  }

  const setError = useCallback((text: string) => set(shown => ({ ...shown, error: text })), []);
  return { data, error, setError, reload, addOlder, isAddingOlder };
}
