import { useLayoutEffect } from 'react';
import { consumeSaved, saveStep } from './storage.ts';

/**
 * Use this while the user has to fetch a code elsewhere, because phones may close the page in the meantime. Saves a text
 * while its view is open. The next page of this window gets it from `consumeStep`.
 */
export function useSaveForNextPage(key: string, text: string | null): void {
  useLayoutEffect(() => {
    if (text === null) return;
    saveStep(key, text);
    return () => void consumeSaved(key);
  }, [key, text]);
}
