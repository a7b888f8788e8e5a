import { takeLeft } from '../storage.ts';

const KEY = 'quorvel:lastWord';

/** For what the user has to read although the page is about to start afresh. */
export function keepLastWord(text: string): void {
  try {
    sessionStorage.setItem(KEY, text);
  } catch {
    // The platform refuses it: then the fresh page says nothing.
  }
}

/** What the page before this one had still to say. It is told once. */
export const takeLastWord = () => takeLeft(KEY);
