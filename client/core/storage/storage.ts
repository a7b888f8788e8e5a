import { number, record, text as textOf, validOr } from '#rules/checks.ts';
import { isOwnApp } from '../platform/platform.ts';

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
export const nextPageStorage = (): Storage => (isOwnApp() ? localStorage : sessionStorage);

/** Whether the page may end without a word: phones drop hidden ones, and our own programs end with the device. */
export const canEndSilently = (): boolean => document.hidden || isOwnApp();

/** Keeps a text for this window's next page. */
export function saveForNextPage(key: string, text: string): void {
  try {
    nextPageStorage().setItem(key, text);
  } catch {
    // Refused: see above.
  }
}

/** What an earlier page of this window has left for the next one. It is there once. */
export function consumeSaved(key: string): string | null {
  try {
    const storage = nextPageStorage();
    const text = storage.getItem(key);
    storage.removeItem(key);
    return text;
  } catch {
    return null;
  }
}

/** After this long, nobody goes on with a step that waited for a code. */
const STEP_LASTS_MS = 60 * 60_000;
const step = record({ text: textOf(Number.POSITIVE_INFINITY), leftAt: number });

/** Keeps a step that waits for a code, such as that of a second factor. */
export const saveStep = (key: string, text: string): void =>
  saveForNextPage(key, JSON.stringify({ text, leftAt: Date.now() }));

/** The step, if it is not over. In browsers it ends with its window, but our own programs may begin again days later. */
export function consumeStep(key: string): string | null {
  const left = validOr(step, parseStored(consumeSaved(key)), null);
  return left && !(isOwnApp() && Date.now() - left.leftAt > STEP_LASTS_MS) ? left.text : null;
}
