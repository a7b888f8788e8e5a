import { useCallback, useEffect, useRef, useState } from 'react';
import { latestOnly } from '#core/async.ts';

type Source<Data> = {
  readonly load: (ownerId: string) => Promise<Data>;
  readonly ownerId: string;
  /** With each new one it is loaded again. */
  readonly version: number;
  /** What is said when it cannot be loaded. */
  readonly failure: string;
};

/** Something that the server keeps of a den. Undefined until it is loaded; what was shown stays when that fails later. */
export function useLoaded<Data>({ load, ownerId, version, failure }: Source<Data>) {
  const [data, setData] = useState<Data>();
  const [error, setError] = useState('');
  const [begin] = useState(latestOnly);

  const newest = useRef<Promise<void>>(undefined);

  /** Ends once what is shown is as new as the call. Never fails. */
  const reload = useCallback((): Promise<void> => {
    const isLatest = begin();
    let mine: Promise<void> | undefined;
    const loading = (async () => {
      const loaded = await load(ownerId).catch(() => undefined);
      if (!isLatest()) {
        // A newer call brings the list. When the panel has closed, there is none.
        if (newest.current !== mine) await newest.current;
        return;
      }
      if (loaded !== undefined) setData(loaded);
      setError(loaded === undefined ? failure : '');
    })();
    mine = loading;
    newest.current = loading;
    return loading;
  }, [load, ownerId, failure, begin]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the version asks for it
  useEffect(() => {
    void reload();
    // Nobody waits for it any more.
    return () => void begin();
  }, [reload, begin, version]);
  return { data, error, reload };
}
