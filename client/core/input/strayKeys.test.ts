// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { ignoreStrayKeys } from './strayKeys.ts';

// Registered once for the tests below. It listens on the window in the capture phase, so it sees
// each event before the focused element does and can keep it from there.
ignoreStrayKeys();

const BUTTON = '<button></button>';
const SENDS = '<textarea enterkeyhint="send"></textarea>';

// `times` is how many of three keydown events reach the element: 3 means that none is stopped, 1
// that only the first press gets through, and 0 that even that one is stopped.
test.each<[what: string, html: string, key: KeyboardEventInit, times: number]>([
  ['Enter on a button', BUTTON, { key: 'Enter' }, 1],
  ['Enter in a field that sends', SENDS, { key: 'Enter' }, 1],
  ['Shift+Enter in a field that sends', SENDS, { key: 'Enter', shiftKey: true }, 3],
  ['Enter in a field with several lines', '<textarea></textarea>', { key: 'Enter' }, 3],
  ['Enter that ends composing', SENDS, { key: 'Enter', keyCode: 229 }, 0],
  ['another key while composing on Android', SENDS, { key: 'Unidentified', keyCode: 229 }, 3],
  ['Escape', BUTTON, { key: 'Escape' }, 1],
  ['an arrow key', BUTTON, { key: 'ArrowDown' }, 3],
])('handles a held key the right number of times: %s', (_what, html, key, times) => {
  document.body.innerHTML = html;
  const focused = document.body.children[0] as HTMLElement;
  let received = 0;
  focused.onkeydown = () => {
    received += 1;
  };
  for (const repeat of [false, true, true])
    focused.dispatchEvent(new KeyboardEvent('keydown', { ...key, repeat, bubbles: true, cancelable: true }));
  expect(received).toBe(times);
});

test('does not ignore Enter pressed twice', () => {
  document.body.innerHTML = BUTTON;
  const press = () =>
    document.body.children[0]?.dispatchEvent(
      new KeyboardEvent('keydown', { key: 'Enter', bubbles: true, cancelable: true }),
    );
  // `dispatchEvent` returns false once a listener has called `preventDefault`. Neither press has
  // `repeat` set, so both stay uncancelled.
  expect([press(), press()]).toEqual([true, true]);
});
