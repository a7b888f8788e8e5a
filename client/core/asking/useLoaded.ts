import { useEffect, useMemo, useState } from 'react';
import { subscribeMissed } from '../hub/missed.ts';
import { combineStops } from '../listeners.ts';
import { createLoader, type LoadOptions, type LoadState } from './loader.ts';

export type LoadedData<Data> = {
  /** Undefined until it is there. What was loaded before stays when a later load fails. */
  readonly data: Data | undefined;
  /** Why the newest load failed. */
  readonly error: string;
  /** Ends once what is shown is as new as the call. Never fails. */
  reload(): Promise<void>;
  /** Takes over what an action has answered. */
  replace(data: Data): void;
  /** Adds to what is shown, such as an older page, unless that has changed meanwhile. Fails when nothing came. */
  extend(load: (shown: Data) => Promise<Data>): Promise<void>;
  /** The data answer the question before this one, which `lingers`. */
  readonly isEarlier: boolean;
};

export type ViewSource<Data> = LoadOptions<Data> & {
  /** A count of the data's changes, kept by a store: with each new number it is loaded again. */
  readonly version?: number;
  /** Shown until the first answer. */
  readonly known?: Data;
  /** The pause before loading, for a search that is being typed. */
  readonly pauseMs?: number;
  /** What was shown before stays until another question is answered, so that a list doesn't vanish with every letter. */
  readonly lingers?: boolean;
};

/**
 * A view's own copy of something on the server, kept up to date while it is shown. The key says all that is asked: with
 * another one the source is read anew, and an answer never shows under a question that it was not given to. Nothing is
 * asked without a key.
 */
export function useLoaded<Data>(key: string | null, source: ViewSource<Data>): LoadedData<Data> {
  const [answer, setAnswer] = useState<LoadState<Data> & { readonly key: string | null }>();
  // biome-ignore lint/correctness/useExhaustiveDependencies: the key says all that is asked
  const asked = useMemo(() => {
    const { follow, known, pauseMs } = source;
    const nothing: LoadState<Data> = { data: known, error: '' };
    let isAsked = false;
    const { isOld, reload, replace } = createLoader(source, next => {
      if (isAsked) setAnswer(last => ({ key, ...next(last?.key === key ? last : nothing) }));
    });
    function start() {
      if (key === null) return;
      isAsked = true;
      // A view that is gone again within the same moment asks for nothing.
      const first = setTimeout(reload, pauseMs);
      return combineStops([
        () => {
          isAsked = false;
          clearTimeout(first);
        },
        // What failed while the server was out of reach need not wait for somebody to press a button, and a view that
        // follows the changes has missed some. All else stays: older pages may have been added to it.
        subscribeMissed(cause => (isOld() || (follow && cause === 'return')) && void reload()),
        follow?.(reload),
      ]);
    }
    return { nothing, reload: async () => (isAsked ? reload() : undefined), replace, start };
  }, [key]);
  const { nothing, reload, replace, start } = asked;
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new version asks for another start
  useEffect(start, [start, source.version]);

  const { data, error } = answer && answer.key === key ? answer : nothing;
  const earlier = source.lingers && key !== null && answer?.key !== key ? answer?.data : undefined;
  return {
    // Null is an answer, such as that a game is sold nowhere.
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
