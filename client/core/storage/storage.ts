import { anyText, number, record, validOr } from '#rules/checks.ts';
import { isOwnApp } from '../platform/platform.ts';

/**
 * For small preferences and flags on this device. The browser may refuse to store anything, for example if its storage is
 * full. Then the app works without them, so these functions never throw. Code that must notice a refusal, such as the
 * settings, uses `localStorage` directly.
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
    // The browser has refused. See `readStored`.
  }
}

/** Returns a stored text as JSON, or undefined if there is none or it is invalid. */
export function parseStored(text: string | null): unknown {
  try {
    return JSON.parse(text ?? '');
  } catch {
    return undefined;
  }
}

export const readStoredJson = (key: string): unknown => parseStored(readStored(key));

/**
 * The storage that the next page of this window can read. Our own apps have only one window, and lose their session storage
 * when they restart for an update or the phone closes them.
 */
export const nextPageStorage = (): Storage => (isOwnApp() ? localStorage : sessionStorage);

/** Saves a text for the next page of this window. */
export function saveForNextPage(key: string, text: string): void {
  try {
    nextPageStorage().setItem(key, text);
  } catch {
    // The browser has refused. See `readStored`.
  }
}

/** Returns the text that an earlier page of this window has saved, and deletes it. */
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

/** After this long, nobody continues a step that waited for a code. */
const STEP_LASTS_MS = 60 * 60_000;
const step = record({ text: anyText, leftAt: number });

/** Saves a step that waits for a code, such as the one for a second factor. */
export const saveStep = (key: string, text: string): void =>
  saveForNextPage(key, JSON.stringify({ text, leftAt: Date.now() }));

/**
 * Returns the saved step, unless it has expired. In browsers, it is lost when the window closes, but our own apps
 * may start again days later.
 */
export function consumeStep(key: string): string | null {
  const left = validOr(step, parseStored(consumeSaved(key)), null);
  return left && !(isOwnApp() && Date.now() - left.leftAt > STEP_LASTS_MS) ? left.text : null;
}
