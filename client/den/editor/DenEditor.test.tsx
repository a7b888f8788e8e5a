// @vitest-environment happy-dom
import { useState } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { DenItem, DenItemType, DenLayout } from '#contract/places/denLayout.ts';
import { emitWindowEvent } from '#core/page/windowEvents.ts';
import { click, findField, render, unmount, waitForText } from '#core/testing/screen.ts';
import { DEN_CATALOG } from '#rules/den/furniture/catalog.ts';
import { defaultDen } from '#rules/den/presets.ts';
import { DenEditor } from './DenEditor.tsx';

/**
 * The copy from Room's latest render. A test that has just triggered an edit reads it inside
 * `vi.waitFor`, because it only changes once React has rendered again.
 */
let den: DenLayout;
/**
 * The callbacks that Room passes to the editor. `decorate` fills in mocks before rendering, and
 * Room then swaps `setSaving` for its own state setter, so a test can switch saving on from
 * outside.
 */
let host: { onSave(): void; onCancel(): void; setSaving(saving: boolean): void };

const sofa: DenItem = { type: 'sofa', x: 0, z: 0, rot: 0 };

/**
 * Has to be set before Room first renders: it only feeds the initial state, so later changes have
 * no effect.
 */
let furniture: readonly DenItem[];

/** Stands in for the den: holds the edited copy and renders the editor. */
function Room() {
  const [copy, setCopy] = useState<DenLayout>({ ...defaultDen(), items: furniture });
  const [saving, setSaving] = useState(false);
  den = copy;
  host.setSaving = setSaving;
  return <DenEditor data={copy} onChange={setCopy} {...host} saving={saving} error="" />;
}

/** Opens the editor in a room with these pieces, or with one sofa. */
async function decorate(...items: readonly DenItem[]) {
  // A call without pieces means one sofa, so this helper can't open an empty room.
  furniture = items.length > 0 ? items : [sofa];
  host = { onSave: vi.fn(), onCancel: vi.fn(), setSaving: () => undefined };
  render(Room);
  await waitForText(`${furniture.length} piece`);
}

/**
 * Looks the plan up on each call, so `type` gets the element that is in the page at that moment.
 */
const plan = () => document.querySelector('svg[tabindex="0"]');

/** Presses a key. Returns true if the room around the editor received it, too. */
function type(key: string, on = plan(), modifiers: KeyboardEventInit = {}): boolean {
  // The event bubbles, so this listener on the window hears it unless something on the way stops
  // it. With no element to press the key on, nothing is dispatched and the result is false.
  const callback = vi.fn();
  window.addEventListener('keydown', callback);
  on?.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true, ...modifiers }));
  window.removeEventListener('keydown', callback);
  return callback.mock.calls.length > 0;
}

/**
 * Needs a room with exactly one piece, since it waits for the second. The new sofa lands at 0, 0
 * and stays selected, so the next keys act on it.
 */
async function addSofa() {
  await click('🛋️Sofa');
  await waitForText('Placing: Sofa');
  type('Enter');
  await vi.waitFor(() => expect(den.items).toHaveLength(2));
}

beforeEach(() => {
  Element.prototype.scrollIntoView = () => undefined;
});
afterEach(() => {
  unmount();
  localStorage.clear();
});

test('keys edit the selected piece, and Escape only reaches the room when no piece is being placed', async () => {
  await decorate();
  await addSofa();
  type('ArrowRight');
  type('r');
  // The arrow moves the sofa from x 0 to 0.05, and "r" raises its rotation from 0 to 1.
  await vi.waitFor(() => expect(den.items).toEqual([sofa, { ...sofa, x: 0.05, rot: 1 }]));
  type('d', plan(), { ctrlKey: true });
  // The duplicate keeps the rotation, but lands beside the original. It becomes the selected
  // piece, so Backspace removes it and leaves two.
  await vi.waitFor(() => expect(den.items[2]).toEqual({ ...sofa, x: 1, z: 0.5, rot: 1 }));
  type('Backspace');
  await vi.waitFor(() => expect(den.items).toHaveLength(2));
  type('z', plan(), { ctrlKey: true });
  // One undo takes back the new sofa and everything done since, so these edits count as a single
  // step. The redo below restores both pieces.
  await vi.waitFor(() => expect(den.items).toEqual([sofa]));
  type('Z', plan(), { ctrlKey: true, shiftKey: true });
  await vi.waitFor(() => expect(den.items).toHaveLength(2));

  await click('🫘Beanbag');
  await waitForText('Placing: Beanbag');
  expect(type('Escape')).toBe(false);
  await waitForText('Build your cosy room');
  expect(type('Escape')).toBe(true);
});

test('in a field, Delete does not remove the selected piece, and Escape moves the focus to the plan', async () => {
  await decorate();
  await addSofa();
  const search = document.querySelector('input[type=search]');
  type('Delete', search);
  expect(type('Escape', search)).toBe(false);
  expect(document.activeElement).toBe(plan());
  expect(den.items).toHaveLength(2);
});

test('asks before leaving with unsaved changes, and leaves once they are discarded', async () => {
  await decorate();
  const proceed = vi.fn();
  // True means that nobody objected and the page may be left; the editor only objects when there
  // are unsaved changes.
  expect(emitWindowEvent('den:leave-request', { proceed })).toBe(true);
  await addSofa();
  expect(emitWindowEvent('den:leave-request', { proceed })).toBe(false);
  await waitForText('You have unsaved changes');
  expect(proceed).not.toHaveBeenCalled();
  await click('Discard');
  expect(host.onCancel).toHaveBeenCalledOnce();
  expect(proceed).toHaveBeenCalledOnce();

  // `onCancel` is a mock, so the editor is still open here. Undo brings back the original room,
  // and Cancel then leaves without asking.
  await click('Undo');
  await waitForText('1 piece');
  await click('Cancel');
  expect(host.onCancel).toHaveBeenCalledTimes(2);
});

test('keeps pieces from newer versions unchanged, and edits the selected piece', async () => {
  const hologram = { ...sofa, type: 'hologram' as DenItem['type'], x: 2 };
  await decorate(hologram, sofa);
  await click('🛋️Sofa0.0, 0.0');
  await waitForText('Editing: Sofa');
  type('r');
  await vi.waitFor(() => expect(den.items).toEqual([hologram, { ...sofa, rot: 1 }]));
});

test('allows no changes while the room is being saved', async () => {
  await decorate();
  await addSofa();
  const saved = den;
  host.setSaving(true);
  await waitForText('Saving...');
  for (const key of ['Delete', 'r', 'Escape']) expect(type(key)).toBe(false);
  type('z', plan(), { ctrlKey: true });
  expect(plan()?.closest('[inert]')).not.toBeNull();
  // Each edit replaces the den with a new object, so the same object proves that no key changed
  // anything.
  expect(den).toBe(saved);
  expect(emitWindowEvent('den:leave-request', { proceed: vi.fn() })).toBe(false);
  await waitForText('You have unsaved changes');
  const discard = [...document.querySelectorAll('button')].find(button => button.textContent === 'Discard');
  expect(discard?.disabled).toBe(true);
});

test('focusing the text of a new wall label selects all of it', async () => {
  await decorate({ ...sofa, type: 'wallLabel', text: 'My label' });
  await click('🏷️Wall label0.0, 0.0');
  const field = await findField('Label text');
  field.focus();
  expect([field.selectionStart, field.selectionEnd]).toEqual([0, 'My label'.length]);
});

test('every piece in the list has an emoji or an icon', async () => {
  const types = Object.keys(DEN_CATALOG) as DenItemType[];
  await decorate(...types.map(type => ({ ...sofa, type })));
  const symbols = [...document.querySelectorAll('li:has(small) i')];
  // The count catches pieces without a symbol element, which the check for empty ones below would
  // miss.
  expect(symbols).toHaveLength(types.length);
  expect(symbols.filter(({ childNodes }) => childNodes.length === 0)).toEqual([]);
});
