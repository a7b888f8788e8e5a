// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest';
import { guardMouseFocus } from './mouseFocus.ts';

// Installed once for all cases: the listeners sit on `window`, so replacing the body's HTML below
// does not remove them.
guardMouseFocus();
afterEach(() => {
  vi.unstubAllGlobals();
});

const MUTE = '<button aria-pressed="false">Mute</button>';

// The last column but one tells whether the button ends up with the focus, so that Space would
// undo the press. The first and last cases differ only in what `matchMedia` answers. The tile ends
// with true because a draggable button gets its press, and the focus would only return at the
// release, which is not sent here.
test.each<[who: string, focused: string, pressed: string, isUndone: boolean, isPhone?: boolean]>([
  ['writes', 'textarea', MUTE, false],
  ['renames something', 'input', '<button role="switch">Secret</button>', false],
  ['walks through a room', 'canvas', '<button data-toggle>Mute</button>', false],
  ['listens', 'body', `<div role="toolbar">${MUTE}</div>`, false],
  ['has pressed something else', 'a', '<button data-toggle="talk">Mute</button>', false],
  ['ticks one thing after the other', 'a', '<button aria-pressed="false">Comedy</button>', true],
  ['watches a film', 'textarea', '<p data-own-keys><button data-toggle>Pause</button></p>', true],
  ['drags a tile', 'canvas', '<button draggable="true" aria-pressed="false">Red 7</button>', true],
  ['writes on a phone', 'textarea', MUTE, true, true],
])('who %s: the next key after a mouse press', (_who, focused, pressed, isUndone, isPhone = false) => {
  vi.stubGlobal('matchMedia', () => ({ matches: !isPhone }));
  // The textarea lacks `enterkeyhint="send"`, so no case falls under the rule for half-written
  // messages.
  document.body.innerHTML = `<textarea></textarea><input><canvas tabindex="0"></canvas><a href="/">Fire</a>${pressed}`;
  document.querySelector<HTMLElement>(focused)?.focus();
  const button = document.querySelector('button');
  // As in browsers: a press gives the focus to its button, and the Space key presses what has it.
  if (button?.dispatchEvent(new MouseEvent('mousedown', { bubbles: true, cancelable: true }))) button.focus();
  expect(document.activeElement === button).toBe(isUndone);
});
