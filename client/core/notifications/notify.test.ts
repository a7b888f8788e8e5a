// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { useSettings } from '../settings/settings.ts';
import { sounds } from '../sounds/sounds.ts';
import { desktopNotifications } from '../testing/desktopNotifications.ts';
import { isUserActive, setForceNotify, subscribeUserActive } from './focus.ts';
import type { AppNotification } from './notificationRules.ts';
import { dropGroup, notify, notifyDesktop } from './notify.ts';

/** Notifications on the desktop, as "title: body". */
let shown: readonly string[];

beforeEach(() => {
  vi.useFakeTimers();
  shown = desktopNotifications();
});
// The timers run first, while they are still fake: this closes groups that a test left open and
// lets the user become idle. Both live in module state and would otherwise leak into the next
// test.
afterEach(() => {
  vi.runAllTimers();
  vi.useRealTimers();
  vi.restoreAllMocks();
  globalThis.quorvel = undefined;
  useSettings.getState().reset();
});

/**
 * `more` is spread last, so a test can replace any default, even the group key with undefined.
 * Otherwise all events share one group.
 */
const show = (body: string, more: Partial<AppNotification> = {}) =>
  notify({ title: 'Sam', body, kind: 'message', groupKey: 'channel:1', groupLabel: 'Household', ...more });

// Each message restarts the 4 seconds: "one" at 0 s, "two" at 3 s and "three" at 6 s, so the group
// closes at 10 s. The summary counts 2, because "one" was already shown and the mention never
// joined the group.
test('shows the first message of a busy channel, then the number of others, and each mention immediately', () => {
  const message = vi.spyOn(sounds, 'message');
  show('one');
  vi.advanceTimersByTime(3_000);
  show('two');
  show('Dinner?', { kind: 'mention' });
  vi.advanceTimersByTime(3_000);
  show('three');
  expect(shown).toEqual(['Sam: one', 'Sam: Dinner?']);
  // The mention and the summary play sounds of other kinds, so only "one" counts here.
  expect(message).toHaveBeenCalledTimes(1);
  vi.advanceTimersByTime(4_000);
  expect(shown.slice(2)).toEqual(['Household: 2 more messages']);
  vi.advanceTimersByTime(60_000);
  expect(shown).toHaveLength(3);
  show('four');
  expect(shown.at(-1)).toBe('Sam: four');
  // A single event left over is shown with its own title and text, not as "1 more messages".
  show('five');
  vi.advanceTimersByTime(4_000);
  expect(shown.at(-1)).toBe('Sam: five');
});

test('drops the pending notifications of a chat that the user has opened', () => {
  const sound = vi.spyOn(sounds, 'notify');
  show('one');
  show('two');
  // Without this call, "two" would appear as soon as the 4 seconds are over.
  dropGroup('channel:1');
  vi.advanceTimersByTime(4_000);
  expect([shown, sound.mock.calls.length]).toEqual([['Sam: one'], 0]);
});

test('delays bot posts, and then shows a single post as it is, or the number of several', () => {
  const deal = { isBot: true, groupLabel: '🎮 Bot', groupNoun: 'free games' };
  show('Portal', deal);
  // A digest starts with a count of 1 and shows nothing yet, while an ordinary group starts at 0
  // because its first event is shown.
  expect(shown).toEqual([]);
  vi.advanceTimersByTime(4_000);
  expect(shown).toEqual(['Sam: Portal']);
  show('Portal', deal);
  show('Portal 2', deal);
  show('Braid', deal);
  vi.advanceTimersByTime(4_000);
  // With several posts, the title is the group's label and the text says "new" instead of "more",
  // since none of them was shown before.
  expect(shown.at(-1)).toBe('🎮 Bot: 3 new free games');
});

test('only plays a sound for someone who is looking at the app, unless a call or a room covers it', () => {
  const focus = vi.fn();
  const stop = subscribeUserActive(focus);
  const sound = vi.spyOn(sounds, 'mention');
  // The focus event was lost, but the key press shows that the user is here.
  window.dispatchEvent(new Event('keydown'));
  window.dispatchEvent(new Event('focus'));
  // Two events lead to one call, because subscribers only hear about a change of the state.
  expect([isUserActive(), focus.mock.calls]).toEqual([true, [[true]]]);
  show('hi', { kind: 'mention' });
  notifyDesktop({ title: 'Call', body: 'Sam' });
  expect(shown).toEqual([]);
  setForceNotify(true);
  show('hello', { kind: 'mention' });
  // Still shows nothing: `notifyDesktop` only asks whether the user is active and ignores the
  // forced mode. So "hello" is the only entry below.
  notifyDesktop({ title: 'Call', body: 'Sam' });
  expect(shown).toEqual(['Sam: hello']);
  expect(sound).toHaveBeenCalledTimes(2);
  // The flag is module state that `afterEach` doesn't reset.
  setForceNotify(false);
  stop();
});

test('counts the user as away after a long time without input, until the next movement', () => {
  const here = vi.fn();
  const stop = subscribeUserActive(here);
  window.dispatchEvent(new Event('keydown'));
  // Exactly the idle limit, counted from the key press, which restarted the timer.
  vi.advanceTimersByTime(300_000);
  show('Soup?');
  expect([isUserActive(), shown]).toEqual([false, ['Sam: Soup?']]);
  window.dispatchEvent(new Event('mousemove'));
  // Only the last two calls matter here: away after the timeout, then back with the mouse
  // movement.
  expect([isUserActive(), here.mock.calls.slice(-2)]).toEqual([true, [[false], [true]]]);
  stop();
});

test('counts the user as present in an embedded player, and back on the page, until they leave the window', () => {
  // Both spies set the focus by hand: which element has it, and whether the window does. Presence
  // depends on the two together.
  const active = vi.spyOn(document, 'activeElement', 'get');
  const hasFocus = vi.spyOn(document, 'hasFocus').mockReturnValue(true);
  const isHere = () => {
    // As long as the interval of the player check, so each call lets one check run before it reads
    // the state.
    vi.advanceTimersByTime(2_000);
    return isUserActive();
  };
  window.dispatchEvent(new Event('focus'));
  active.mockReturnValue(document.createElement('iframe'));
  // A blur with an iframe as the active element keeps the user present and starts the repeated
  // check.
  window.dispatchEvent(new Event('blur'));
  const seen = [isHere()];
  // The user switches to another window and back, without an event for the page.
  for (const focused of [false, true]) {
    hasFocus.mockReturnValue(focused);
    seen.push(isHere());
  }
  // Someone deletes the message with the player. Chromium then focuses nothing.
  active.mockReturnValue(document.body);
  // The next check finds no player and no focus, so it calls `window.focus()`. The mock below then
  // reports the focus again, and the user stays present.
  hasFocus.mockReturnValue(false);
  vi.spyOn(window, 'focus').mockImplementation(() => void hasFocus.mockReturnValue(true));
  seen.push(isHere());
  window.dispatchEvent(new Event('focus'));
  seen.push(isHere());
  hasFocus.mockReturnValue(false);
  // No iframe is active this time, so the blur itself ends the presence without waiting for a
  // check.
  window.dispatchEvent(new Event('blur'));
  expect([...seen, isHere()]).toEqual([true, false, true, true, true, false]);
});

test('keeps the sound when desktop notifications are off', () => {
  useSettings.getState().update({ desktopNotifications: false });
  const sound = vi.spyOn(sounds, 'notify');
  // Without a group key the event is shown directly, so its sound plays at once. The call below
  // adds none, because `notifyDesktop` leaves sounds to the system.
  show('hi', { kind: 'notify', groupKey: undefined });
  notifyDesktop({ title: 'Call', body: 'Sam' });
  expect([shown, sound.mock.calls.length]).toEqual([[], 1]);
});
