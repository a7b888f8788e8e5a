import { type ComponentType, createElement } from 'react';
import { createRoot, type Root } from 'react-dom/client';
import { afterEach, beforeEach, vi } from 'vitest';
import type { LocalServer } from '../../../localserver/server.ts';
import { closePage, openPageOf } from './page.ts';

/**
 * Helpers for tests that use a screen by its texts and labels. `click`, `choose`, `fill` and
 * `findField` wait for their control.
 */

let root: Root | undefined;

// Views load on first use, which takes a while on a busy machine.
vi.setConfig({ testTimeout: 30_000 });
const until = <Result>(seen: () => Result): Promise<Result> => vi.waitFor(seen);

export function render(View: ComponentType): void {
  unmount();
  // With animations, a closing view would stay for a moment to fade out, and could be mistaken for the next one.
  document.documentElement.dataset.motion = 'reduce';
  root = createRoot(document.body.appendChild(document.createElement('div')));
  root.render(createElement(View));
}

export function unmount(): void {
  root?.unmount();
  root = undefined;
}

/**
 * Closes the page without warning, as phones do in the background. Keeps stored data that a normal unmount would remove.
 */
export function dropPage(): void {
  const left = [sessionStorage, localStorage].map(storage => ({ storage, entries: Object.entries(storage) }));
  unmount();
  for (const { storage, entries } of left) for (const [key, text] of entries) storage.setItem(key, text);
}

/** Opens a page of this user before each test of the file, on a new server. Returns a function that returns the server. */
export function openPageForEach(userName: string): () => LocalServer {
  let server: LocalServer;
  beforeEach(async () => {
    server = await openPageOf(userName);
  });
  afterEach(async () => {
    unmount();
    await closePage(server);
  });
  return () => server;
}

export const getScreenText = (): string => document.body.textContent ?? '';

export const waitForText = (text: string): Promise<void> =>
  until(() => {
    if (!getScreenText().includes(text)) throw new Error(`"${text}" is not on screen: ${getScreenText()}`);
  });

const find = <Found extends HTMLElement>(kind: string, name: string): Promise<Found> =>
  until(() => {
    const named = [...document.querySelectorAll<Found>(kind)].find(
      element => (element.getAttribute('aria-label') ?? element.textContent) === name,
    );
    if (!named) throw new Error(`There is no ${kind} "${name}" on screen: ${getScreenText()}`);
    return named;
  });

export async function click(name: string): Promise<void> {
  (await find('button:not(:disabled, [aria-disabled="true"])', name)).click();
}

export async function findField(label: string): Promise<HTMLInputElement | HTMLTextAreaElement> {
  const named = await find<HTMLInputElement | HTMLTextAreaElement | HTMLLabelElement>(
    'label[for], input, textarea, [role=combobox]',
    label,
  );
  return named instanceof HTMLLabelElement
    ? (document.getElementById(named.htmlFor) as HTMLInputElement)
    : named;
}

/** Selects an option of the field with this label. */
export async function choose(label: string, choice: string): Promise<void> {
  (await findField(label)).click();
  await click(choice);
}

export async function fill(label: string, text: string): Promise<void> {
  const field = await findField(label);
  // React overrides `value` on the element itself. This uses the original setter, as typing does.
  Object.getOwnPropertyDescriptor(Object.getPrototypeOf(field), 'value')?.set?.call(field, text);
  field.dispatchEvent(new Event('input', { bubbles: true }));
}
