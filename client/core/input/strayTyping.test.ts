// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { runUnlessTyping } from './strayTyping.ts';

let done: string[];

beforeEach(() => {
  vi.useFakeTimers();
  done = [];
  document.body.innerHTML = '<textarea></textarea>';
});
afterEach(() => {
  // Longer than the 300 ms that an opening shortcut waits, so no timer is left over when the real
  // clock returns.
  vi.advanceTimersByTime(2_000);
  vi.useRealTimers();
});

/** M and V turn on the microphone and the camera, and X mutes. */
const SHORTCUTS = { m: 'Unmute', v: 'Start camera', x: 'Mute' } as const;

/** Types the keys 150 ms apart, or all at once. */
function type(keys: string, { target = document.body as Element, gap = 150 } = {}) {
  for (const key of keys) {
    vi.advanceTimersByTime(gap);
    const event = new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true });
    target.dispatchEvent(event);
    const name = SHORTCUTS[key as keyof typeof SHORTCUTS];
    // Comes after the dispatch because the window listener must already have recorded this event
    // as the last one.
    if (target === document.body && name) runUnlessTyping(event, key !== 'x', () => done.push(name));
  }
}

test.each<[what: string, keys: string, ...expected: string[]]>([
  ['a shortcut that unmutes', 'm', 'Unmute'],
  ['one that mutes', 'x', 'Mute'],
  ['several in a row', 'mvxm', 'Mute', 'Unmute', 'Start camera', 'Unmute'],
  ['a word that starts with one', 'my '],
  ['a word with several in it', 'some vixens'],
  ['a word that ends with one', 'room'],
])('single letters are shortcuts, except in a word: %s', (_what, keys, ...expected) => {
  type(keys);
  vi.advanceTimersByTime(300);
  // Sorted because shortcuts act in another order than their keys: in `mvxm`, the x acts at 450
  // ms, but the v before it waits until 600 ms.
  expect(done.toSorted()).toEqual(expected.toSorted());
});

test('shortcuts work right after typing in a text field, and as fast as a script presses them', () => {
  type('soup', { target: document.querySelector('textarea') as Element });
  // The x isn't taken as part of "soup" because its target is another element. The m still acts
  // after its wait, since the v that followed was handled as a shortcut and so isn't text.
  type('xmv', { gap: 0 });
  vi.advanceTimersByTime(300);
  expect(done).toEqual(['Mute', 'Unmute', 'Start camera']);
});
