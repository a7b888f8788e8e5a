// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { keybindLabelParts } from '#core/settings/keybindLabels.ts';
import { renderHook } from '../testing/renderHook.ts';
import { registerVoice, type VoiceControls } from '../voiceLink.ts';
import { useKeybinds } from './keybindActions.ts';
import { keybindFromEvent, setCapturingKeybind } from './keybinds.ts';

const press = (init: KeyboardEventInit) =>
  new KeyboardEvent('keydown', { bubbles: true, cancelable: true, ...init });
const muteKeys = { key: 'M', code: 'KeyM', ctrlKey: true, shiftKey: true };

test.each<[string | null, KeyboardEventInit]>([
  ['Ctrl+Shift+KeyM', muteKeys],
  ['Alt+Digit1', { key: '¡', code: 'Digit1', altKey: true }],
  [
    'Ctrl+Alt+Shift+Meta+F5',
    { key: 'F5', code: 'F5', metaKey: true, shiftKey: true, altKey: true, ctrlKey: true },
  ],
  ['Space', { key: ' ', code: 'Space' }],
  [null, { key: 'Shift', code: 'ShiftLeft', shiftKey: true }],
])('writes a key press as %s', (combo, init) => {
  expect(keybindFromEvent(press(init))).toBe(combo);
});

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

const controls = (): VoiceControls => ({
  toggleMute: vi.fn(),
  toggleDeafen: vi.fn(),
  toggleCamera: vi.fn(),
  toggleScreen: vi.fn(),
  disconnect: vi.fn(),
});

const sessions: { channel: VoiceControls | null; call: VoiceControls | null } = { channel: null, call: null };
registerVoice({
  joinedChannelId: () => null,
  channelControls: () => sessions.channel,
  callControls: () => sessions.call,
});

const workspace = renderHook(useKeybinds);

/** Presses the keys on an element; tells whether the browser was kept from its own handling. */
const taken = (init: KeyboardEventInit, target: Element = document.body) =>
  !target.dispatchEvent(press(init));

test('a key press steers the voice channel first, then the call, and is left alone without either', () => {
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

test('nothing happens while typing, while the key is held down, or while a binding is recorded', () => {
  const channel = controls();
  Object.assign(sessions, { channel, call: null });
  // The browser does not get them either: some open tools of their own.
  expect(taken(muteKeys, document.body.appendChild(document.createElement('input')))).toBe(true);
  expect(taken({ ...muteKeys, repeat: true })).toBe(false);
  setCapturingKeybind(true);
  expect(taken(muteKeys)).toBe(false);
  setCapturingKeybind(false);
  expect(channel.toggleMute).not.toHaveBeenCalled();
  expect(taken(muteKeys)).toBe(true);

  workspace.unmount();
  expect(taken(muteKeys)).toBe(false);
});
