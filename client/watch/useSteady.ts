import { useCallback, useLayoutEffect, useRef } from 'react';

/**
 * One function for all renders, which does what the newest one says. Cards that get it are drawn again only when their own
 * record changes.
 */
export function useSteady<Args extends readonly unknown[], Result>(
  run: (...args: Args) => Result,
): (...args: Args) => Result {
  const newest = useRef(run);
  useLayoutEffect(() => {
    newest.current = run;
  });
  return useCallback((...args) => newest.current(...args), []);
}
