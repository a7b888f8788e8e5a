// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { ignoreStrayTyping, runUnlessTyping } from './strayTyping.ts';

let stop: () => void;
let done: string[];
let talk: string | null;

beforeEach(() => {
  vi.useFakeTimers();
  done = [];
  talk = 'a call';
  stop = ignoreStrayTyping();
  document.body.innerHTML = '<textarea></textarea><button>Delete</button><input type="checkbox">';
});
afterEach(() => {
  stop();
  vi.useRealTimers();
});

/** Simulates a page where D selects "Delete" in a menu, M turns on the microphone and X turns it off. */
function takeLetter(event: KeyboardEvent) {
  if (!'dmx'.includes(event.key)) return;
  event.preventDefault();
  if (event.key === 'm')
    runUnlessTyping(
      event,
      () => talk,
      () => done.push('Unmute'),
    );
  if (event.key === 'x')
    runUnlessTyping(
      event,
      () => null,
      () => done.push('Mute'),
    );
}

/** Types the keys 150 ms apart. A number in place of a key is a pause. */
function type(selector: string, keys: readonly (string | number)[]) {
  const focused = document.querySelector(selector);
  for (const key of keys) {
    vi.advanceTimersByTime(typeof key === 'number' ? key : 150);
    if (typeof key === 'number') continue;
    const event = new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true });
    const isAllowed = focused?.dispatchEvent(event);
    if (selector === 'textarea') continue;
    if (key.length === 1 && key !== ' ') takeLetter(event);
    else if (isAllowed && (key === ' ' || key === 'Enter')) done.push('Delete');
  }
}

const SENTENCE = [...'I need the recipe', 'Enter'];

test.each<[string, readonly (string | number)[], ...string[]]>([
  ['a press', [' '], 'Delete'],
  ['two presses', [' ', 'Enter'], 'Delete', 'Delete'],
  ['a sentence', SENTENCE],
  ['a word, and a press a second later', [...'soup', 850, ' '], 'Delete'],
  ['a word, and a press elsewhere', [...'soup', 'Tab', ' '], 'Delete'],
  ['a choice by its letter', ['d', ' '], 'Delete'],
  ['a word with a letter that selects something', [...'and ']],
  ['a shortcut that unmutes', ['m', 300], 'Unmute'],
  ['the same, and a press', ['m', 300, ' '], 'Unmute', 'Delete'],
  ['the same twice, quickly', ['m', 'm', 300]],
  ['the same three times, quickly', ['m', 'm', 'm', 300], 'Unmute'],
  ['a shortcut that mutes', ['x'], 'Mute'],
  ['a word that starts with a shortcut', [...'my ', 300]],
  ['a word with a single letter', ['m', ' ', 300]],
  ['a word with a shortcut in it', [...'them', 300]],
])('typed text presses nothing, but single keys and shortcuts work: %s', (_what, keys, ...expected) => {
  type('button', keys);
  expect(done).toEqual(expected);
});

test('after the text field has lost the focus, the rest of a word does not press a button', () => {
  type('textarea', [...'The roo']);
  type('button', [...'m is ', 300]);
  expect(done).toEqual([]);
});

test.each<[string, string]>([
  ['Enter in the field', 'Enter'],
  ['an arrow key', 'ArrowDown'],
])('Enter presses a button even right after %s', (_what, key) => {
  type('textarea', [...'soup', key]);
  type('button', ['Enter']);
  expect(done).toEqual(['Delete']);
});

test('a field receives every key, and typing does not press a checkbox next to it', () => {
  const received: string[] = [];
  document.body.onkeydown = ({ key }) => received.push(key);
  type('textarea', SENTENCE);
  expect(received).toEqual(SENTENCE);
  type('input', [...'a ']);
  expect(done).toEqual([]);
});

test('a shortcut on the Space key ignores spaces between words', () => {
  const received: string[] = [];
  document.body.onkeydown = event =>
    runUnlessTyping(
      event,
      () => null,
      () => received.push(event.key),
    );
  type('body', [' ', 'a', ' ', 'Tab', ' ']);
  expect(received).toEqual([' ', 'a', 'Tab', ' ']);
});

test('a shortcut turns nothing on if the talk it was meant for has ended', () => {
  type('button', ['m']);
  talk = 'another call';
  vi.advanceTimersByTime(300);
  expect(done).toEqual([]);
});

test('a held Space key presses nothing when the focus moves', () => {
  const press = (type: string, selector: string, repeat = false) =>
    document
      .querySelector(selector)
      ?.dispatchEvent(new KeyboardEvent(type, { key: ' ', repeat, bubbles: true, cancelable: true }));
  expect(press('keydown', 'textarea')).toBe(true);
  expect(press('keydown', 'button', true)).toBe(false);
  expect(press('keyup', 'button')).toBe(false);
  vi.advanceTimersByTime(1_000);
  expect([press('keydown', 'button'), press('keydown', 'button', true), press('keyup', 'button')]).toEqual([
    true,
    true,
    true,
  ]);
});
