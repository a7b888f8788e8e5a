// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { ignoreStrayTyping, unlessTyped } from './strayTyping.ts';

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

/** As on a page where D finds "Delete" in a menu, M opens the microphone and X closes it. */
function takeLetter(event: KeyboardEvent) {
  if (!'dmx'.includes(event.key)) return;
  event.preventDefault();
  if (event.key === 'm')
    unlessTyped(
      event,
      () => talk,
      () => done.push('Unmute'),
    );
  if (event.key === 'x')
    unlessTyped(
      event,
      () => null,
      () => done.push('Mute'),
    );
}

/** 150 ms apart, or after a pause that is given in place of a key. */
function type(selector: string, keys: readonly (string | number)[]) {
  const focused = document.querySelector(selector);
  for (const key of keys) {
    vi.advanceTimersByTime(typeof key === 'number' ? key : 150);
    if (typeof key === 'number') continue;
    const event = new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true });
    const goesOn = focused?.dispatchEvent(event);
    if (selector === 'textarea') continue;
    if (key.length === 1 && key !== ' ') takeLetter(event);
    else if (goesOn && (key === ' ' || key === 'Enter')) done.push('Delete');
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
  ['a word that finds something on its way', [...'and ']],
  ['a shortcut that opens', ['m', 300], 'Unmute'],
  ['the same, and a press', ['m', 300, ' '], 'Unmute', 'Delete'],
  ['the same twice in a hurry', ['m', 'm', 300]],
  ['and once more, since nothing has happened', ['m', 'm', 'm', 300], 'Unmute'],
  ['a shortcut that closes', ['x'], 'Mute'],
  ['a word that begins with a shortcut', [...'my ', 300]],
  ['a word that is but a letter', ['m', ' ', 300]],
  ['a word with a shortcut in it', [...'them', 300]],
])('whoever types presses nothing, and all else works: %s', (_what, keys, ...expected) => {
  type('button', keys);
  expect(done).toEqual(expected);
});

test('a word that was begun in a field goes on without it', () => {
  type('textarea', [...'The roo']);
  type('button', [...'m is ', 300]);
  expect(done).toEqual([]);
});

test.each<[string, string]>([
  ['Enter in the field', 'Enter'],
  ['an arrow', 'ArrowDown'],
])('after %s the next press is meant', (_what, key) => {
  type('textarea', [...'soup', key]);
  type('button', ['Enter']);
  expect(done).toEqual(['Delete']);
});

test('a field keeps every key, and a box beside it is pressed by no word', () => {
  const heard: string[] = [];
  document.body.onkeydown = ({ key }) => heard.push(key);
  type('textarea', SENTENCE);
  expect(heard).toEqual(SENTENCE);
  type('input', [...'a ']);
  expect(done).toEqual([]);
});

test('a shortcut on the Space key hears no space between words', () => {
  const heard: string[] = [];
  document.body.onkeydown = event =>
    unlessTyped(
      event,
      () => null,
      () => heard.push(event.key),
    );
  type('body', [' ', 'a', ' ', 'Tab', ' ']);
  expect(heard).toEqual([' ', 'a', 'Tab', ' ']);
});

test('what a letter would have opened in a talk that is over stays closed', () => {
  type('button', ['m']);
  talk = 'another call';
  vi.advanceTimersByTime(300);
  expect(done).toEqual([]);
});

test('a Space key that is held presses nothing where the focus goes meanwhile', () => {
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
