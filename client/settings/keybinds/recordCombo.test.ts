// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { DEFAULT_KEYBINDS, isCapturingKeybind } from '#core/settings/keybinds.ts';
import { recordCombo, withKeybind } from './recordCombo.ts';

test('assigning a shortcut removes it from the action that had it before', () => {
  // By default this combo belongs to `toggleDeafen`, which ends up with an empty shortcut. All
  // other actions keep theirs.
  const keybinds = withKeybind(DEFAULT_KEYBINDS, 'toggleMute', 'Ctrl+Shift+KeyD');
  expect(keybinds).toEqual({ ...DEFAULT_KEYBINDS, toggleMute: 'Ctrl+Shift+KeyD', toggleDeafen: '' });
});

test('recording a shortcut continues after a modifier key alone, hides all keys from the rest of the app, and stops on Escape', () => {
  // Stands for the rest of the app. It is registered before the recording starts and still must
  // not see the recorded keys.
  const elsewhere = vi.fn();
  document.addEventListener('keydown', elsewhere);
  // The event bubbles from the body, so it would normally reach the listener on the document.
  // Returns whether its default action was prevented.
  const press = (key: string, code: string) => {
    const event = new KeyboardEvent('keydown', { key, code, ctrlKey: true, bubbles: true, cancelable: true });
    document.body.dispatchEvent(event);
    return event.defaultPrevented;
  };
  const onEnd = vi.fn();

  recordCombo(onEnd);
  // Every press has Ctrl held. Control alone is swallowed without ending the recording, and M then
  // completes 'Ctrl+KeyM'.
  expect([press('Control', 'ControlLeft'), press('m', 'KeyM')]).toEqual([true, true]);
  expect(onEnd.mock.calls).toEqual([['Ctrl+KeyM']]);
  // The first recording ended with its combo, so Escape needs a new one.
  recordCombo(onEnd);
  expect(isCapturingKeybind()).toBe(true);
  press('Escape', 'Escape');
  expect(onEnd).toHaveBeenLastCalledWith(null);
  expect(elsewhere).not.toHaveBeenCalled();

  expect(isCapturingKeybind()).toBe(false);
  // With no recording active, the same key passes through and reaches the listener.
  expect(press('Escape', 'Escape')).toBe(false);
  expect(elsewhere).toHaveBeenCalledTimes(1);
});

test('Tab stops recording a shortcut and still moves the focus, but Ctrl+Tab can be recorded', () => {
  const onEnd = vi.fn();
  const press = (ctrlKey: boolean) => {
    recordCombo(onEnd);
    const tab = { key: 'Tab', code: 'Tab', ctrlKey, bubbles: true, cancelable: true };
    // `dispatchEvent` returns false if the default was prevented. True for plain Tab means that
    // the browser may still move the focus.
    return document.body.dispatchEvent(new KeyboardEvent('keydown', tab));
  };
  expect([press(false), press(true)]).toEqual([true, false]);
  // Plain Tab reports null, as a cancelled recording does.
  expect(onEnd.mock.calls).toEqual([[null], ['Ctrl+Tab']]);
});
