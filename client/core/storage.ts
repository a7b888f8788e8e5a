import { isOwnProgram } from './platform/platform.ts';

/**
 * Small per-device choices and marks in the page's local storage. The platform may refuse it (disabled, full);
 * then the client runs on without its memory, so these never throw. What must not be lost silently writes itself.
 */
export function readStored(key: string): string | null {
  try {
    return localStorage.getItem(key);
  } catch {
    return null;
  }
}

/** Null removes the entry. */
export function writeStored(key: string, text: string | null): void {
  try {
    if (text === null) localStorage.removeItem(key);
    else localStorage.setItem(key, text);
  } catch {
    // Refused: see above.
  }
}

/** A stored text as JSON; undefined when there is none or it cannot be read. */
export function parseStored(text: string | null): unknown {
  try {
    return JSON.parse(text ?? '');
  } catch {
    return undefined;
  }
}

export const readStoredJson = (key: string): unknown => parseStored(readStored(key));

/**
 * Where this window's next page looks. Our own programs have one window, and its session storage ends with them: when one
 * restarts for an update, or a phone drops it.
 */
export const nextPageStorage = (): Storage => (isOwnProgram() ? localStorage : sessionStorage);

/** Keeps a text for this window's next page. */
export function leaveForNextPage(key: string, text: string): void {
  try {
    nextPageStorage().setItem(key, text);
  } catch {
    // Refused: see above.
  }
}

/** What an earlier page of this window has left for the next one. It is there once. */
export function takeLeft(key: string): string | null {
  try {
    const storage = nextPageStorage();
    const text = storage.getItem(key);
    storage.removeItem(key);
    return text;
  } catch {
    return null;
  }
}
