// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest';
import { keepFocusOnMousePress } from './mouseFocus.ts';

keepFocusOnMousePress();
afterEach(() => {
  vi.unstubAllGlobals();
});

const MUTE = '<button aria-pressed="false">Mute</button>';
const KNOCK = '<p data-notice><button>Approve</button></p>';
const LABEL = '<p data-own-keys><button role="radio" class="swatch">Red</button><input name="label"></p>';
const PLAYER = '<p data-own-keys><button data-toggle>Pause</button></p>';

const PAGE = `
  <textarea enterkeyhint="send">Who brings</textarea>
  <input enterkeyhint="send">
  <input name="title" value="Soup">
  <canvas tabindex="0"></canvas>
  <i tabindex="0"></i>
  <a href="/">Fire</a>`;
const HALF_WRITTEN = 'textarea';
const EMPTY = 'input';
const TITLE = '[name="title"]';

/** Presses an element and focuses it, as browsers do unless the page prevents that. */
function press(html: string, focused: string) {
  document.body.innerHTML = `${PAGE}<div>${html}</div>`;
  document.querySelector<HTMLElement>(focused)?.focus();
  const pressed = document.querySelector<HTMLElement>('div :is(a, button, input)');
  const dispatch = (type: string) =>
    (pressed?.firstElementChild ?? pressed)?.dispatchEvent(
      new MouseEvent(type, { bubbles: true, cancelable: true }),
    );
  const isTaken = dispatch('mousedown');
  if (isTaken) pressed?.focus();
  dispatch('mouseup');
  return { isTaken, hasFocus: document.activeElement === pressed };
}

test.each<[who: string, focused: string, pressed: string, hasFocus: boolean, isPhone?: boolean]>([
  ['looks something up in the middle of a message', HALF_WRITTEN, '<button>1 reply</button>', false],
  ['starts a film in the middle of a message', HALF_WRITTEN, PLAYER, false],
  ['goes to another text field', HALF_WRITTEN, '<input>', true],
  ['is typing on a phone', HALF_WRITTEN, MUTE, true, true],
  ['has typed nothing and starts a film', EMPTY, PLAYER, true],
  ['has typed nothing and mutes', EMPTY, MUTE, false],
  ['has typed nothing and lets a friend in', EMPTY, KNOCK, false],
  ['is typing a name and lets a friend in', TITLE, KNOCK, false],
  ['is moving furniture and lets a friend in', 'i', KNOCK, false],
  ['has pressed something else and lets a friend in', 'a', KNOCK, true],
  ['is typing a name and picks a colour', '[name="label"]', LABEL, false],
  ['chooses one colour after the other', 'a', LABEL, true],
  ['is typing a name and turns on a switch', TITLE, '<button role="switch">Secret</button>', false],
  ['is searching and opens another page', TITLE, '<button role="radio">Saved</button>', true],
  ['is typing a name and continues in the form', TITLE, '<button>Next</button>', true],
  ['walks through a room and mutes', 'canvas', '<button data-toggle>Mute</button>', false],
  [
    'walks to a game and presses a card',
    'canvas',
    '<button draggable="true" aria-pressed="false">Red 7</button>',
    false,
  ],
  ['is only listening and mutes', 'body', `<div role="toolbar">${MUTE}</div>`, false],
  ['has pressed something else and mutes', 'a', '<button data-toggle="talk">Mute</button>', false],
  ['selects one genre after the other', 'a', '<button aria-pressed="false">Comedy</button>', true],
])(
  'the focus is in the right place after a click by someone who %s',
  (_who, focused, pressed, hasFocus, isPhone = false) => {
    vi.stubGlobal('matchMedia', () => ({ matches: !isPhone }));
    expect(press(pressed, focused).hasFocus).toBe(hasFocus);
  },
);

test.each([
  ['a link', '<a href="/soup">Soup</a>'],
  ['a picture', '<button><img src="soup.webp"></button>'],
  ['a slider', '<input type="range">'],
])(
  'someone who is writing a message can drag %s, and then the message field gets the focus back',
  (_what, html) => {
    vi.stubGlobal('matchMedia', () => ({ matches: true }));
    expect(press(html, HALF_WRITTEN)).toEqual({ isTaken: true, hasFocus: false });
  },
);

test('using the scrollbar does not take the focus from a text field', () => {
  document.body.innerHTML = `${PAGE}<div tabindex="0"></div>`;
  document.querySelector('textarea')?.focus();
  const list = document.querySelector('div');
  Object.defineProperty(list, 'clientWidth', { value: 285 });
  const isTaken = (offsetX: number) =>
    list?.dispatchEvent(
      Object.defineProperty(new MouseEvent('mousedown', { cancelable: true, bubbles: true }), 'offsetX', {
        value: offsetX,
      }),
    );
  expect([isTaken(100), isTaken(290)]).toEqual([true, false]);
});

/** Puts the focus in a half-written message, next to some text. */
function readBeside() {
  vi.stubGlobal('matchMedia', () => ({ matches: true }));
  document.body.innerHTML = `${PAGE}<aside><p tabindex="-1">Soup</p></aside>`;
  const field = document.querySelector('textarea') as HTMLTextAreaElement;
  const text = document.querySelector('p') as HTMLElement;
  field.focus();
  const dispatch = (type: string, init?: MouseEventInit) =>
    text.dispatchEvent(new MouseEvent(type, { bubbles: true, cancelable: true, ...init }));
  return { field, text, dispatch };
}

test('clicking text next to a half-written message returns the focus to the message and deselects its text', () => {
  const { field, text, dispatch } = readBeside();
  field.select();
  dispatch('mousedown');
  text.focus();
  dispatch('mouseup');
  expect([document.activeElement, field.selectionStart]).toEqual([field, field.value.length]);
});

test('text selected next to a message can be copied before the message gets the focus back', () => {
  const { field, text, dispatch } = readBeside();
  const selection = vi.spyOn(window, 'getSelection').mockReturnValue({ toString: () => 'Soup' } as Selection);
  dispatch('mousedown');
  text.focus();
  dispatch('mouseup');
  selection.mockRestore();
  const focusAfter = (key: string, ctrlKey: boolean) => {
    text.dispatchEvent(new KeyboardEvent('keydown', { key, ctrlKey, bubbles: true }));
    return document.activeElement;
  };
  expect([focusAfter('c', true), focusAfter('v', true)]).toEqual([text, field]);
});

test('Shift+click next to a half-written message does not select the message', () => {
  const { dispatch } = readBeside();
  expect([dispatch('mousedown', { shiftKey: true }), dispatch('mousedown')]).toEqual([false, true]);
});
