/*
 * Drives `mainWindow` with a fake shell window that counts reloads and records taskbar flashes.
 * Crashes and focus are triggered through the event handlers that `mainWindow` hands over when it
 * opens the window. Fake timers let time pass between crashes without waiting.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { mainWindow, type ShellWindow, type WindowEvents } from './mainWindow.ts';

beforeEach(() => {
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
});

function open() {
  const seen = { reloads: 0, flashes: false, isFocused: false };
  const created: { events?: WindowEvents } = {};
  const nothing = () => undefined;
  const shellWindow: ShellWindow = {
    show: nothing,
    hide: nothing,
    focus: nothing,
    minimize: nothing,
    maximize: nothing,
    restore: nothing,
    unmaximize: nothing,
    isMinimized: () => false,
    isMaximized: () => false,
    setOverlayIcon: nothing,
    setBackgroundThrottling: nothing,
    send: nothing,
    isFocused: () => seen.isFocused,
    reload: () => {
      seen.reloads += 1;
    },
    flashFrame: flashes => {
      seen.flashes = flashes;
    },
  };
  const window = mainWindow(
    events => {
      created.events = events;
      return shellWindow;
    },
    { isQuitting: () => false, pageGone: nothing },
  );
  window.create();
  return { window, seen, crash: () => created.events?.pageCrashed(), focus: () => created.events?.focus() };
}

test('if a page keeps crashing, reloads it three times, then only when the user opens the window', () => {
  const { window, seen, crash, focus } = open();
  // The fourth and fifth crash leave the count at 3: the page stays empty until `show` or `focus`
  // fills it.
  for (const after of [1, 2, 3, 3, 3]) {
    crash();
    expect(seen.reloads).toBe(after);
  }
  window.show();
  expect(seen.reloads).toBe(4);
  // `show` has already filled the window, so focusing it doesn't reload it again.
  focus();
  expect(seen.reloads).toBe(4);
  crash();
  focus();
  expect(seen.reloads).toBe(5);
  // After 20 seconds without a crash, the next one reloads the page at once, with no need for
  // `focus`.
  vi.advanceTimersByTime(20_000);
  crash();
  expect(seen.reloads).toBe(6);
});

test('flashes the taskbar when the number of unread messages rises, but not when it falls', () => {
  const { window, seen, focus } = open();
  const flashesAt = (unread: number) => {
    window.showUnread(unread, 'data:image/png;base64,');
    return seen.flashes;
  };
  expect(flashesAt(3)).toBe(true);
  focus();
  // 2 is below 3, so nothing flashes. 3 is above the 2 stored just before, so it flashes although
  // 3 was shown earlier. 0 removes the icon and stops the flashing.
  expect([flashesAt(2), flashesAt(3), flashesAt(0)]).toEqual([false, true, false]);
  // While the window has focus, a rise from 0 to 1 doesn't flash.
  seen.isFocused = true;
  expect(flashesAt(1)).toBe(false);
});
