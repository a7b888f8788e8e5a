import { useLayoutEffect } from 'react';
import { leaveStep, takeLeft } from './storage.ts';

/**
 * Keeps a text for as long as its view is there, and for this window's next page: phones drop a page while somebody fetches
 * a code. The next one gets it from `takeStep`.
 */
export function useLeftForNextPage(key: string, text: string | null): void {
  useLayoutEffect(() => {
    if (text === null) return;
    leaveStep(key, text);
    return () => void takeLeft(key);
  }, [key, text]);
}
