// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { keybindLabelParts } from '#core/settings/keybindLabels.ts';
import { registerVoice, type VoiceControls } from '../navigation/voice.ts';
import { renderHook } from '../testing/renderHook.ts';
import { useKeybinds } from './keybindActions.ts';
import { DEFAULT_KEYBINDS, keybindFromEvent, setCapturingKeybind } from './keybinds.ts';
import { useSettings } from './settings.ts';

/**
 * `bubbles` lets an event sent to an element reach the hook's listener on `window`. `cancelable`
 * lets a call of `preventDefault` show in the return value of `dispatchEvent`, which `taken`
 * reads.
 */
const press = (init: KeyboardEventInit) =>
  new KeyboardEvent('keydown', { bubbles: true, cancelable: true, ...init });
const muteKeys = { key: 'M', code: 'KeyM', ctrlKey: true, shiftKey: true };

// A combo uses the physical `code`, not the typed `key`: Alt with the 1 key types "¡" but gives
// `Alt+Digit1`. The modifiers come out in one fixed order, whatever the order in the event,
// because `matchesKeybind` compares whole strings. A modifier on its own gives null, recognised by
// its `key`, since its `code` (`ShiftLeft`) names a side as well.
test.each<[string | null, KeyboardEventInit]>([
  ['Ctrl+Shift+KeyM', muteKeys],
  ['Alt+Digit1', { key: '¡', code: 'Digit1', altKey: true }],
  [
    'Ctrl+Alt+Shift+Meta+F5',
    { key: 'F5', code: 'F5', metaKey: true, shiftKey: true, altKey: true, ctrlKey: true },
  ],
  ['Space', { key: ' ', code: 'Space' }],
  [null, { key: 'Shift', code: 'ShiftLeft', shiftKey: true }],
])('converts a key press to %s', (combo, init) => {
  expect(keybindFromEvent(press(init))).toBe(combo);
});

// The prefixes `Key` and `Digit` disappear, while `Numpad` becomes "Num", so that the two kinds of
// 5 stay distinguishable. A code without a special name, such as `F5`, is shown as it is. The
// empty combo must give no caps at all, not one empty cap.
test.each([
  ['', []],
  ['Ctrl+Meta+ArrowUp', ['Ctrl', 'Win', '↑']],
  ['Shift+Numpad5', ['Shift', 'Num 5']],
  ['KeyM', ['M']],
  ['Digit0', ['0']],
  ['F5', ['F5']],
  ['Alt+Escape', ['Alt', 'Esc']],
])('shows %s as key caps', (combo, caps) => {
  expect(keybindLabelParts(combo)).toEqual(caps);
});

/**
 * Each call creates new mocks, so the call counts of one test can't leak into the next.
 */
const controls = (): VoiceControls => ({
  toggleMute: vi.fn(),
  toggleDeafen: vi.fn(),
  toggleCamera: vi.fn(),
  toggleScreen: vi.fn(),
  disconnect: vi.fn(),
  // False means that the action would turn something off. Tests that need the opposite override
  // this.
  isOpening: () => false,
});

/**
 * The getters registered below read this object at each key press. Tests therefore change the
 * session by assigning to it, without registering again.
 */
const sessions: { channel: VoiceControls | null; call: VoiceControls | null } = { channel: null, call: null };
registerVoice({
  joinedChannelId: () => null,
  channelControls: () => sessions.channel,
  callControls: () => sessions.call,
});

/**
 * One mounted hook serves all tests of this file. The callback reads `isCovered` at the time of
 * the key press, so a test can open and close a layer without rendering again.
 */
let isCovered = false;
const workspace = renderHook(() => useKeybinds(() => isCovered));

/** Presses the keys on an element. Returns true if the page has handled them. */
const taken = (init: KeyboardEventInit, target: Element = document.body) =>
  !target.dispatchEvent(press(init));

// With both sessions present, `isOpening` is false in each, so the call has no priority and the
// channel is used. Without any controls, `press` returns before `preventDefault`, which leaves the
// key to the browser.
test('a shortcut controls the voice channel, or the call if the user is in no channel, and does nothing without either', () => {
  const channel = controls();
  const call = controls();
  Object.assign(sessions, { channel, call });
  const disconnect = { key: 'H', code: 'KeyH', ctrlKey: true, shiftKey: true };
  expect(taken(disconnect)).toBe(true);
  expect(channel.disconnect).toHaveBeenCalledOnce();
  expect(call.disconnect).not.toHaveBeenCalled();

  sessions.channel = null;
  expect(taken(disconnect)).toBe(true);
  expect(call.disconnect).toHaveBeenCalledOnce();

  sessions.call = null;
  expect(taken(disconnect)).toBe(false);
});

// Here `isOpening` is true for the channel and false for the call: the camera is on only in the
// call. That is the one combination in which the call is chosen over the channel, so the counts
// are 0 and 1.
test('the shortcut that turned the camera on in a call turns it off there, and does not show it to the channel', () => {
  const channel = { ...controls(), isOpening: () => true };
  const call = controls();
  Object.assign(sessions, { channel, call });
  const camera = { key: 'V', code: 'KeyV', ctrlKey: true, shiftKey: true };
  taken(camera);
  const calls = () => [channel, call].map(({ toggleCamera }) => vi.mocked(toggleCamera).mock.calls.length);
  expect(calls()).toEqual([0, 1]);
  // The camera is off in both, then on in both.
  for (const isOpening of [() => true, () => false]) {
    // `sessions` holds these same two objects, so changing them in place is enough. When both
    // agree, the channel gets the key, which adds two calls there and none to the call.
    Object.assign(call, { isOpening });
    Object.assign(channel, { isOpening });
    taken(camera);
  }
  expect(calls()).toEqual([2, 1]);
});

// In a field, `canWrite` decides first. "µ" with Ctrl and Alt counts as AltGr, and so as typing,
// while F5 and Ctrl+Shift+M type nothing. In a menu, only plain keys are held back: Alt+1 can type
// "¡", but the Alt key keeps it from being plain, so it works there and "m" does not.
test.each<[KeyboardEventInit, 'a field' | 'a menu', boolean]>([
  [muteKeys, 'a field', true],
  [{ key: 'F5', code: 'F5' }, 'a field', true],
  [{ key: 'm', code: 'KeyM' }, 'a field', false],
  [{ key: 'µ', code: 'KeyM', ctrlKey: true, altKey: true }, 'a field', false],
  // This shortcut pastes in fields.
  [{ key: 'V', code: 'KeyV', ctrlKey: true, shiftKey: true }, 'a field', false],
  // The field handles this key itself.
  [{ key: 'b', code: 'KeyB', ctrlKey: true }, 'a field', false],
  [muteKeys, 'a menu', true],
  [{ key: '¡', code: 'Digit1', altKey: true }, 'a menu', true],
  [{ key: 'm', code: 'KeyM' }, 'a menu', false],
])('only shortcuts that type nothing also work in fields and menus: %o in %s', (keys, place, works) => {
  const channel = controls();
  Object.assign(sessions, { channel, call: null });
  // The shortcut is recorded from the same key press that is sent below. It therefore matches in
  // every row, and only the place and the kind of key can stop it.
  useSettings.setState({ keybinds: { toggleMute: keybindFromEvent(press(keys)) ?? '' } });
  const field = document.body.appendChild(document.createElement('input'));
  // The event bubbles from the field to `window`, so this runs before the hook's listener, which
  // then sees `defaultPrevented`.
  field.onkeydown = event => {
    if (event.code === 'KeyB') event.preventDefault();
  };
  isCovered = place === 'a menu';
  taken(keys, place === 'a field' ? field : document.body);
  expect(channel.toggleMute).toHaveBeenCalledTimes(works ? 1 : 0);
  isCovered = false;
  useSettings.setState({ keybinds: DEFAULT_KEYBINDS });
});

// Turning something on with a plain key waits, because the letter may be the start of a word. The
// key counts as handled at once, but the microphone must still be muted at that point. After 300
// ms without another key, the action runs.
test('a single-letter shortcut unmutes the microphone only after a short pause', () => {
  vi.useFakeTimers();
  const channel = { ...controls(), isOpening: () => true };
  Object.assign(sessions, { channel, call: null });
  useSettings.setState({ keybinds: { toggleMute: 'KeyM' } });
  // Without another key in between, the letters of the previous test would be part of the same word.
  taken({ key: 'Tab' });
  expect(taken({ key: 'm', code: 'KeyM' })).toBe(true);
  expect(channel.toggleMute).not.toHaveBeenCalled();
  vi.advanceTimersByTime(300);
  expect(channel.toggleMute).toHaveBeenCalledOnce();
  useSettings.setState({ keybinds: DEFAULT_KEYBINDS });
  vi.useRealTimers();
});

// Both cases are rejected before `press` is reached, so the event isn't cancelled either. The same
// keys work again as soon as recording ends.
test('ignores a key that is held down, and every key while a shortcut is being recorded', () => {
  const channel = controls();
  Object.assign(sessions, { channel, call: null });
  expect(taken({ ...muteKeys, repeat: true })).toBe(false);
  setCapturingKeybind(true);
  expect(taken(muteKeys)).toBe(false);
  setCapturingKeybind(false);
  expect(channel.toggleMute).not.toHaveBeenCalled();
  expect(taken(muteKeys)).toBe(true);

  // This removes the listener that all tests share. Tests that press keys must come before this
  // one.
  workspace.unmount();
  expect(taken(muteKeys)).toBe(false);
});
