// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import { useCall } from '../stores/call.ts';
import CallRing from './CallRing.tsx';

test('accepting a call exits full screen, so that a film does not cover the call', async () => {
  // Tells React that `act` is used on purpose here. Without it, React warns about updates in
  // tests.
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
  const exitFullscreen = vi.fn(async () => undefined);
  // Own properties hide those of the document's prototype. They must be configurable, or the
  // delete at the end of the test would fail.
  Object.defineProperties(document, {
    fullscreenElement: {
      value: document.body.appendChild(document.createElement('video')),
      configurable: true,
    },
    exitFullscreen: { value: exitFullscreen, configurable: true },
  });
  const acceptIncoming = vi.fn(async () => undefined);
  useCall.setState({ status: 'incoming', other: { displayName: 'Sam' } as never, acceptIncoming });
  const root = createRoot(document.body.appendChild(document.createElement('div')));
  await act(() => root.render(<CallRing />));
  // Ringing alone must not interrupt the film. Accepting does.
  expect(exitFullscreen).not.toHaveBeenCalled();
  // The dialog of the last call may still be fading out.
  await act(() => [...document.querySelectorAll<HTMLElement>('[data-tip="Accept"]')].at(-1)?.click());
  expect([exitFullscreen, acceptIncoming].map(({ mock }) => mock.calls.length)).toEqual([1, 1]);
  await act(() => root.unmount());
  Reflect.deleteProperty(document, 'fullscreenElement');
});

test('does not take focus from someone who is typing, but Tab moves it to the call', async () => {
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
  useCall.setState({ status: 'incoming', other: { displayName: 'Sam' } as never });
  const field = document.body.appendChild(document.createElement('input'));
  const root = createRoot(document.body.appendChild(document.createElement('div')));
  // Shows the ring, notes whether it took the focus, presses Tab, and closes it again. Returns
  // true if the focus was taken. In both cases, Tab must end inside the dialog and closing must
  // give the focus back to the field.
  const ring = async () => {
    await act(() => root.render(<CallRing />));
    const isTaken = document.activeElement !== field;
    // A dispatched event has no default action, so the browser doesn't move the focus. If it
    // moves, the ring's own code did it.
    const tab = new KeyboardEvent('keydown', { key: 'Tab', bubbles: true, cancelable: true });
    await act(() => document.activeElement?.dispatchEvent(tab));
    expect(document.activeElement?.closest('[role="dialog"]')).not.toBeNull();
    await act(() => root.render(null));
    expect(document.activeElement).toBe(field);
    return isTaken;
  };
  field.focus();
  expect(await ring()).toBe(true);
  // Focus in a field doesn't count as typing until there is input. That is why the first ring took
  // the focus and the second may not.
  field.dispatchEvent(new InputEvent('input', { bubbles: true }));
  expect(await ring()).toBe(false);
  await act(() => root.unmount());
  field.remove();
});
