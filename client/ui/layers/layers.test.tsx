// @vitest-environment happy-dom
import { act, useState } from 'react';
import { createRoot, type Root } from 'react-dom/client';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Dialog } from './Dialog.tsx';
import { focusNear } from './focus/focusNear.ts';
import { isLayerOpen } from './layerStack.ts';
import { Menu, MenuItem } from './Menu.tsx';

const onRowClick = vi.fn();

/** A server's menu with an item that asks for a name in a dialog. */
function Server() {
  const [menuAt, setMenuAt] = useState<Element>();
  const [renaming, setRenaming] = useState(false);
  const [busy, setBusy] = useState(false);
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions lint/a11y/useKeyWithClickEvents: only counts what reaches it
    <div onClick={onRowClick}>
      <button type="button" onClick={event => setMenuAt(event.currentTarget)}>
        Open
      </button>
      {menuAt && (
        <Menu at={menuAt} label="Server" onClose={() => setMenuAt(undefined)}>
          <MenuItem>Mark as Read</MenuItem>
          <MenuItem onClick={() => setRenaming(true)}>Rename</MenuItem>
          <MenuItem>Remove</MenuItem>
        </Menu>
      )}
      {renaming && (
        <Dialog title="Rename" busy={busy} onClose={() => setRenaming(false)}>
          <button type="button">Help</button>
          <input aria-label="Name" />
          <button type="button" onClick={() => setBusy(!busy)}>
            Save
          </button>
          <div inert>
            <button type="button">Folded away</button>
          </div>
        </Dialog>
      )}
    </div>
  );
}

let root: Root;

beforeEach(async () => {
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
  // What is closed is gone at once.
  document.documentElement.dataset.motion = 'reduce';
  root = createRoot(document.body.appendChild(document.createElement('div')));
  await act(() => root.render(<Server />));
});

afterEach(() => act(() => root.unmount()));

const focused = () =>
  document.activeElement?.getAttribute('aria-label') ?? document.activeElement?.textContent;
const isOpen = (role: string) => document.querySelector(`[role=${role}]`) !== null;

/** Gives whether the browser may do what it does with the key. */
const press = async (key: string, more?: KeyboardEventInit) => {
  const event = new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true, ...more });
  await act(() => document.activeElement?.dispatchEvent(event));
  return !event.defaultPrevented;
};

const click = (name: string) =>
  act(() => {
    const button = [...document.querySelectorAll('button')].find(({ textContent }) => textContent === name);
    button?.focus();
    button?.click();
  });

test('a menu is walked by keys and gives the focus back', async () => {
  await click('Open');
  expect(focused()).toBe('Mark as Read');
  await press('ArrowDown');
  expect(focused()).toBe('Rename');
  for (const letter of 'remove') await press(letter);
  expect(focused()).toBe('Remove');
  // It may begin a sentence, typed without looking.
  expect(await press(' ')).toBe(false);
  await press('Escape');
  expect(isOpen('menu')).toBe(false);
  expect(focused()).toBe('Open');
});

test('what deletes gets the focus from the arrow keys only', async () => {
  await act(() =>
    root.render(
      <Menu at={document.body} label="More for Otis" onClose={vi.fn()}>
        <MenuItem danger>Remove friend</MenuItem>
      </Menu>,
    ),
  );
  for (const letter of 'rem') await press(letter);
  expect(focused()).toBe('More for Otis');
  await press('ArrowDown');
  expect(focused()).toBe('Remove friend');
});

test('a dialog opened from a menu keeps the Tab key inside and gives the focus back to the menu’s button', async () => {
  await click('Open');
  await click('Rename');
  expect(isOpen('menu')).toBe(false);
  expect(focused()).toBe('Name');

  await click('Save');
  await press('Tab');
  expect(focused()).toBe('Help');
  await press('Tab', { shiftKey: true });
  expect(focused()).toBe('Save');

  const notice = document.body.appendChild(document.createElement('section'));
  notice.dataset.notice = '';
  notice.append(document.createElement('button'));
  await press('Tab');
  expect(notice.contains(document.activeElement)).toBe(true);
  await press('Tab');
  expect(focused()).toBe('Help');
  await press('Tab', { shiftKey: true });
  expect(notice.contains(document.activeElement)).toBe(true);
  notice.remove();
  await press('Tab', { shiftKey: true });
  expect(focused()).toBe('Save');

  // What is switched off while it has the focus does not send the key back to the beginning.
  const name = document.querySelector('input');
  name?.focus();
  name?.blur();
  name?.toggleAttribute('disabled', true);
  await press('Tab');
  expect(focused()).toBe('Save');
  name?.toggleAttribute('disabled', false);

  // Its work is under way: it stays.
  await press('Escape');
  expect(isOpen('dialog')).toBe(true);

  await click('Save');
  await press('Escape');
  expect(isOpen('dialog')).toBe(false);
  expect(focused()).toBe('Open');
});

test('a sheet that stays when it is pulled down comes back up', async () => {
  await click('Open');
  await click('Rename');
  await click('Save');
  const grip = document.querySelector<HTMLElement>('.grip');
  for (const [type, clientY] of [
    ['pointerdown', 0],
    ['pointermove', 300],
    ['pointerup', 300],
  ] as const)
    await act(() => grip?.dispatchEvent(new PointerEvent(type, { clientY, bubbles: true })));
  await vi.waitFor(() => expect(grip?.parentElement?.style.translate).toBe(''));
});

test('the Escape key closes the newest layer alone', async () => {
  await click('Open');
  await click('Rename');
  await click('Open');
  await press('Escape');
  expect([isOpen('menu'), isOpen('dialog')]).toEqual([false, true]);
});

test('the Escape key closes the newest layer before the field beside it hears of it', async () => {
  const field = document.body.appendChild(document.createElement('textarea'));
  const heard = vi.fn();
  field.addEventListener('keydown', heard);
  await click('Open');
  field.focus();
  await press('Escape');
  expect([isOpen('menu'), heard.mock.calls.length]).toEqual([false, 0]);
  field.focus();
  await press('Escape');
  expect(heard).toHaveBeenCalledOnce();
  field.remove();
});

test('the screen below hears neither the keys nor the clicks of a layer', async () => {
  const heard: string[] = [];
  const unmount = new AbortController();
  const { signal } = unmount;
  window.addEventListener('keydown', ({ key }) => heard.push(key), { signal });
  // A listener that captures can ask.
  window.addEventListener('keydown', () => heard.push(`open: ${isLayerOpen()}`), { signal, capture: true });
  await click('Open');
  onRowClick.mockClear();
  await click('Rename');
  expect(onRowClick).not.toHaveBeenCalled();

  await press('Escape');
  await press('Escape');
  unmount.abort();
  expect(heard).toEqual(['open: true', 'open: false', 'Escape']);
});

/** A list whose only row can be removed from the dialog that it opens. */
function Shelf() {
  const [isKept, setKept] = useState(true);
  const [isAsking, setAsking] = useState(false);
  const remove = () => {
    setKept(false);
    setAsking(false);
  };
  return (
    <section aria-label="Shelf">
      {isKept && (
        <p>
          <button type="button" onClick={() => setAsking(true)}>
            Small Hours
          </button>
        </p>
      )}
      {isAsking && (
        <Dialog title="Small Hours" startsAtTop onClose={() => setAsking(false)}>
          <input aria-label="Private notes" />
          <button type="button" onClick={remove}>
            Remove
          </button>
        </Dialog>
      )}
    </section>
  );
}

test('a dialog opened from near a control gives the focus back there', async () => {
  const place = document.body.appendChild(document.createElement('p'));
  place.textContent = 'Shelf';
  // As browsers do it.
  place.focus = options => place.hasAttribute('tabindex') && HTMLElement.prototype.focus.call(place, options);
  focusNear(place);
  await act(() => document.querySelector('button')?.click());
  await press('Escape');
  expect(focused()).toBe('Shelf');
  place.remove();
});

test('when what opened a dialog is gone, the focus goes on from where it was', async () => {
  await act(() => root.render(<Shelf />));
  await click('Small Hours');
  expect(document.activeElement?.getAttribute('role')).toBe('dialog');
  await click('Remove');
  expect(focused()).toBe('Shelf');
});

/** Somebody edits a name in a dialog as a call rings. */
function Editor({ isEditing, rings }: { isEditing?: boolean; rings?: boolean }) {
  const [isOpen, setOpen] = useState(false);
  return (
    <>
      <button type="button" onClick={() => setOpen(true)}>
        Settings
      </button>
      {isOpen && (
        <Dialog title="Channels" onClose={vi.fn()}>
          {isEditing && <input aria-label="Name" />}
        </Dialog>
      )}
      {rings && <Dialog title="Kofi is calling" onClose={vi.fn()} />}
    </>
  );
}

test('when an editor has closed below a call that rang, the keyboard stays in its dialog, and does not go behind it', async () => {
  await act(() => root.render(<Editor isEditing />));
  await click('Settings');
  expect(focused()).toBe('Name');
  await act(() => root.render(<Editor isEditing rings />));
  await act(() => root.render(<Editor rings />));
  await act(() => root.render(<Editor />));
  expect(document.querySelector('[role=dialog]')?.contains(document.activeElement)).toBe(true);
});

/** A card on which one writes to a single person, over what one says to all. */
function Card({ isSent }: { isSent: boolean }) {
  const [isOpen, setOpen] = useState(false);
  return (
    <>
      <textarea aria-label="To all" enterKeyHint="send" defaultValue="Who brings" />
      <button type="button" onClick={() => setOpen(!isOpen)}>
        Call
      </button>
      {isOpen && (
        <Dialog title="Maya" onClose={() => setOpen(false)}>
          <input aria-label="To Maya" enterKeyHint="send" readOnly={isSent} defaultValue="Psst" />
        </Dialog>
      )}
    </>
  );
}

test.each([false, true])(
  'the rest of a message begun in a dialog does not go to others behind it, unless it is sent: %s',
  async isSent => {
    await act(() => root.render(<Card isSent={isSent} />));
    const press = () => act(() => document.querySelector<HTMLElement>('button')?.click());
    document.querySelector('textarea')?.focus();
    await press();
    expect(focused()).toBe('To Maya');
    await press();
    expect(focused() === 'To all').toBe(isSent);
  },
);
