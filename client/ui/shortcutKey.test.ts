import { expect, test } from 'vitest';
import { getShortcutKey } from './shortcutKey.ts';

test.each([
  ['M', 'KeyM', 'm'],
  ['ь', 'KeyM', 'm'],
  ['لا', 'KeyB', 'b'],
  // On a French keyboard, A is where other keyboards have Q.
  ['a', 'KeyQ', 'a'],
  ['ö', 'Semicolon', 'ö'],
  ['ArrowUp', 'ArrowUp', 'ArrowUp'],
])('%s on key %s is the shortcut %s', (key, code, letter) => {
  expect(getShortcutKey({ key, code })).toBe(letter);
});
