import { useLayoutEffect } from 'react';
import { consumeSaved, saveStep } from './storage.ts';

/**
 * Keeps a text for as long as its view is there, and for this window's next page: phones drop a page while somebody fetches
 * a code. The next one gets it from `consumeStep`.
 */
export function useSaveForNextPage(key: string, text: string | null): void {
  useLayoutEffect(() => {
    if (text === null) return;
    saveStep(key, text);
    return () => void consumeSaved(key);
  }, [key, text]);
}
