// @vitest-environment happy-dom
import { act, useState } from 'react';
import { createRoot, type Root } from 'react-dom/client';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Dialog } from './Dialog.tsx';
import { focusNear } from './focus/focusNear.ts';
import { isLayerOpen } from './layerStack.ts';
import { Menu, MenuItem } from './Menu.tsx';

/**
 * Shared by all tests, so a test that checks it has to clear earlier clicks first.
 */
const onRowClick = vi.fn();

/** A server's menu with an item that opens a dialog for a new name. */
function Server() {
  // Holds the clicked button, which is both the menu's anchor and the sign that the menu is open.
  const [menuAt, setMenuAt] = useState<Element>();
  const [renaming, setRenaming] = useState(false);
  // Toggled by “Save”. While it is true, the tests expect the dialog to ignore Escape.
  const [busy, setBusy] = useState(false);
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions lint/a11y/useKeyWithClickEvents: only counts the clicks that reach it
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
  // Without motion, closed layers disappear immediately.
  document.documentElement.dataset.motion = 'reduce';
  // The container of an earlier test stays in the body but is empty after its unmount, so searches
  // for a button find only the current tree.
  root = createRoot(document.body.appendChild(document.createElement('div')));
  await act(() => root.render(<Server />));
});

// Some tests end with a dialog still open. The list of layers belongs to the module, so such a
// dialog must go before the next test presses keys.
afterEach(() => act(() => root.unmount()));

const focused = () =>
  document.activeElement?.getAttribute('aria-label') ?? document.activeElement?.textContent;
const isOpen = (role: string) => document.querySelector(`[role=${role}]`) !== null;

/** Presses a key. Returns false if the browser's default action was prevented. */
const press = async (key: string, more?: KeyboardEventInit) => {
  // The layer handlers listen on `document`, so the event has to bubble. It must be cancelable
  // too, or `defaultPrevented` would stay false. A dispatched Tab never moves the focus by itself:
  // any movement in these tests comes from the code.
  const event = new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true, ...more });
  await act(() => document.activeElement?.dispatchEvent(event));
  return !event.defaultPrevented;
};

const click = (name: string) =>
  act(() => {
    const button = [...document.querySelectorAll('button')].find(({ textContent }) => textContent === name);
    // `click()` alone doesn't move the focus, but a layer notes the focused element as its opener.
    // If no button has this exact text, nothing happens and a later expectation fails.
    button?.focus();
    button?.click();
  });

test('the arrow keys and letters move through a menu, and closing it returns the focus', async () => {
  await click('Open');
  expect(focused()).toBe('Mark as Read');
  await press('ArrowDown');
  expect(focused()).toBe('Rename');
  // Taken one by one, “r” would lead to “Remove”, but “m” would go on to “Mark as Read”. The
  // expected result needs the letters to count as one word.
  for (const letter of 'remove') await press(letter);
  expect(focused()).toBe('Remove');
  // The space may be part of a sentence that the user types without looking.
  expect(await press(' ')).toBe(false);
  await press('Escape');
  expect(isOpen('menu')).toBe(false);
  expect(focused()).toBe('Open');
});

test('only the arrow keys can focus an item that deletes something', async () => {
  await act(() =>
    root.render(
      <Menu at={document.body} label="More for Otis" onClose={vi.fn()}>
        <MenuItem danger>Remove friend</MenuItem>
      </Menu>,
    ),
  );
  for (const letter of 'rem') await press(letter);
  // The label is that of the menu itself: its only item starts with “rem”, yet doesn't get the
  // focus.
  expect(focused()).toBe('More for Otis');
  await press('ArrowDown');
  expect(focused()).toBe('Remove friend');
});

test('a dialog opened from a menu keeps Tab inside and returns the focus to the menu’s button', async () => {
  await click('Open');
  await click('Rename');
  expect(isOpen('menu')).toBe(false);
  // “Help” comes first in the dialog, but the text field is preferred.
  expect(focused()).toBe('Name');

  // Focuses the last Tab stop and also makes the dialog busy, which matters for Escape further
  // down. The button in the `inert` area isn't a stop, so Tab wraps from “Save” to “Help”.
  await click('Save');
  await press('Tab');
  expect(focused()).toBe('Help');
  await press('Tab', { shiftKey: true });
  expect(focused()).toBe('Save');

  const notice = document.body.appendChild(document.createElement('section'));
  // An empty value is enough to create the `data-notice` attribute that `keepTabInside` looks for.
  // Panel and notice then form a ring of two parts: Tab goes from “Save” to the notice and on to
  // “Help”, and Shift+Tab goes from “Help” back to the notice.
  notice.dataset.notice = '';
  notice.append(document.createElement('button'));
  await press('Tab');
  expect(notice.contains(document.activeElement)).toBe(true);
  await press('Tab');
  expect(focused()).toBe('Help');
  await press('Tab', { shiftKey: true });
  expect(notice.contains(document.activeElement)).toBe(true);
  // The focused button goes away with its notice, so the last focused element is in no remaining
  // part. Shift+Tab then starts at the end of the panel.
  notice.remove();
  await press('Tab', { shiftKey: true });
  expect(focused()).toBe('Save');

  // If a focused field is disabled, Tab does not start from the top.
  const name = document.querySelector('input');
  name?.focus();
  // Puts the focus on `body` while `getLastFocused` still returns the field. Tab looks for the
  // first stop after the field, which is “Save”. Starting over would give “Help”.
  name?.blur();
  name?.toggleAttribute('disabled', true);
  await press('Tab');
  expect(focused()).toBe('Save');
  name?.toggleAttribute('disabled', false);

  // The dialog stays open while an action is running.
  await press('Escape');
  expect(isOpen('dialog')).toBe(true);

  // Switches `busy` off again, so the next Escape can close the dialog.
  await click('Save');
  await press('Escape');
  expect(isOpen('dialog')).toBe(false);
  // The menu item that opened the dialog is gone, so the focus goes to the next opener, the button
  // of the menu.
  expect(focused()).toBe('Open');
});

test('a sheet that stays open after a swipe down moves back up', async () => {
  await click('Open');
  await click('Rename');
  // Makes the dialog busy, so the swipe can't close it.
  await click('Save');
  const grip = document.querySelector<HTMLElement>('.grip');
  for (const [type, clientY] of [
    ['pointerdown', 0],
    ['pointermove', 300],
    ['pointerup', 300],
  ] as const)
    await act(() => grip?.dispatchEvent(new PointerEvent(type, { clientY, bubbles: true })));
  // Moving back may take a moment, hence the wait. A missing grip can't pass unnoticed, because
  // `undefined` isn't an empty string.
  await vi.waitFor(() => expect(grip?.parentElement?.style.translate).toBe(''));
});

test('Escape closes only the newest layer', async () => {
  await click('Open');
  await click('Rename');
  // Opens the menu as a second layer above the dialog. The helper reaches the button even though a
  // dialog is open.
  await click('Open');
  await press('Escape');
  expect([isOpen('menu'), isOpen('dialog')]).toEqual([false, true]);
});

test('Escape closes the newest layer without reaching a focused field outside it', async () => {
  const field = document.body.appendChild(document.createElement('textarea'));
  const receivedKeys = vi.fn();
  field.addEventListener('keydown', receivedKeys);
  await click('Open');
  field.focus();
  // The capturing listener on `document` runs before the field's own listener. It closes the menu
  // and stops the event there.
  await press('Escape');
  expect([isOpen('menu'), receivedKeys.mock.calls.length]).toEqual([false, 0]);
  // Closing the menu may have moved the focus. With no layer left, the listeners on `document` are
  // gone and the field gets this second Escape.
  field.focus();
  await press('Escape');
  expect(receivedKeys).toHaveBeenCalledOnce();
  field.remove();
});

test('the screen below gets neither the keys nor the clicks of a layer', async () => {
  const receivedKeys: string[] = [];
  const unmount = new AbortController();
  const { signal } = unmount;
  window.addEventListener('keydown', ({ key }) => receivedKeys.push(key), { signal });
  // A listener that uses `capture` can check whether a layer is open.
  window.addEventListener('keydown', () => receivedKeys.push(`open: ${isLayerOpen()}`), {
    signal,
    capture: true,
  });
  await click('Open');
  // The click on “Open” is inside the row and was counted. Only the click on the menu item matters
  // here, which React would pass on to the row because the menu is its child.
  onRowClick.mockClear();
  await click('Rename');
  expect(onRowClick).not.toHaveBeenCalled();

  await press('Escape');
  await press('Escape');
  unmount.abort();
  // For the first Escape only the capturing listener runs, since the layer stops the key before it
  // bubbles to the window. The second finds no layer and reaches both listeners.
  expect(receivedKeys).toEqual(['open: true', 'open: false', 'Escape']);
});

/** A list with a single row. The row opens a dialog that can remove it. */
function Shelf() {
  const [isListed, setListed] = useState(true);
  const [isDialogOpen, setDialogOpen] = useState(false);
  // React applies both changes in one commit, so the row's button is already gone when the dialog
  // hands the focus back.
  const remove = () => {
    setListed(false);
    setDialogOpen(false);
  };
  return (
    <section aria-label="Shelf">
      {isListed && (
        <p>
          <button type="button" onClick={() => setDialogOpen(true)}>
            Small Hours
          </button>
        </p>
      )}
      {isDialogOpen && (
        <Dialog title="Small Hours" startsAtTop onClose={() => setDialogOpen(false)}>
          <input aria-label="Private notes" />
          <button type="button" onClick={remove}>
            Remove
          </button>
        </Dialog>
      )}
    </section>
  );
}

test('a dialog opened from an element that is normally not focusable returns the focus there', async () => {
  const place = document.body.appendChild(document.createElement('p'));
  place.textContent = 'Shelf';
  // Browsers only focus such an element if it has a `tabindex`.
  place.focus = options => place.hasAttribute('tabindex') && HTMLElement.prototype.focus.call(place, options);
  focusNear(place);
  // Clicks without focusing the button, so the paragraph stays the opener. It loses its temporary
  // `tabindex` on blur and needs a new one before the focus can return.
  await act(() => document.querySelector('button')?.click());
  await press('Escape');
  expect(focused()).toBe('Shelf');
  place.remove();
});

test('when the control that opened a dialog was deleted, the focus moves to the area around it', async () => {
  await act(() => root.render(<Shelf />));
  await click('Small Hours');
  // With `startsAtTop` the dialog itself gets the focus, not its text field.
  expect(document.activeElement?.getAttribute('role')).toBe('dialog');
  await click('Remove');
  // The paragraph around the button was removed too, so the section is the nearest area left.
  expect(focused()).toBe('Shelf');
});

/** The user edits a name in a dialog when a call comes in. */
function Editor({ isEditing, isRinging }: { isEditing?: boolean; isRinging?: boolean }) {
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
      {isRinging && <Dialog title="Kofi is calling" onClose={vi.fn()} />}
    </>
  );
}

test('when a field disappears during an incoming call, the focus stays in the dialog of that field', async () => {
  await act(() => root.render(<Editor isEditing />));
  await click('Settings');
  expect(focused()).toBe('Name');
  await act(() => root.render(<Editor isEditing isRinging />));
  // Removes the field that had the focus before the call came in. When the call ends, the focus
  // must not skip to the “Settings” button, which is outside the dialog that is still open.
  await act(() => root.render(<Editor isRinging />));
  await act(() => root.render(<Editor />));
  expect(document.querySelector('[role=dialog]')?.contains(document.activeElement)).toBe(true);
});

/** A card for writing to one person, above a message to everyone. */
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
  'a dialog with a message returns the focus to the message field behind it only if the message was sent: %s',
  async isSent => {
    await act(() => root.render(<Card isSent={isSent} />));
    // Doesn't focus the button, unlike `click`. So the textarea is the opener, and the dialog's
    // field is still the last focused element when the second press closes the dialog.
    const press = () => act(() => document.querySelector<HTMLElement>('button')?.click());
    document.querySelector('textarea')?.focus();
    await press();
    expect(focused()).toBe('To Maya');
    await press();
    // A read-only field counts as sent, so the textarea may get the focus. Otherwise “Psst” is
    // unfinished, and the test only requires that the focus goes somewhere else.
    expect(focused() === 'To all').toBe(isSent);
  },
);
