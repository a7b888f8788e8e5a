import { useCallback, useLayoutEffect, useRef } from 'react';

/**
 * Returns a function that stays the same for all renders, and always runs the latest version of `run`. Cards that receive
 * it are only rendered again if their own record changes.
 */
export function useStableCallback<Args extends readonly unknown[], Result>(
  run: (...args: Args) => Result,
): (...args: Args) => Result {
  const newest = useRef(run);
  useLayoutEffect(() => {
    newest.current = run;
  });
  return useCallback((...args) => newest.current(...args), []);
}
