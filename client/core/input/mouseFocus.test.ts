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
const HALF_SAID = 'textarea';
const NOTHING_SAID = 'input';
const TITLE = '[name="title"]';

/** As browsers do: a press gives the focus to what is pressed, unless it is refused, and the Space key presses that. */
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
  ['looks something up in the middle of a message', HALF_SAID, '<button>1 reply</button>', false],
  ['starts a film there', HALF_SAID, PLAYER, false],
  ['goes to another text field', HALF_SAID, '<input>', true],
  ['writes on a phone', HALF_SAID, MUTE, true, true],
  ['has nothing to say, and starts a film', NOTHING_SAID, PLAYER, true],
  ['has nothing to say, and mutes', NOTHING_SAID, MUTE, false],
  ['has nothing to say, and lets a friend in', NOTHING_SAID, KNOCK, false],
  ['names something, and lets a friend in', TITLE, KNOCK, false],
  ['moves furniture, and lets a friend in', 'i', KNOCK, false],
  ['has pressed something else, and lets a friend in', 'a', KNOCK, true],
  ['names something, and chooses its colour', '[name="label"]', LABEL, false],
  ['chooses one colour after the other', 'a', LABEL, true],
  ['names something, and marks it secret', TITLE, '<button role="switch">Secret</button>', false],
  ['searches something, and goes to another page', TITLE, '<button role="radio">Saved</button>', true],
  ['names something, and goes on in the form', TITLE, '<button>Next</button>', true],
  ['walks through a room', 'canvas', '<button data-toggle>Mute</button>', false],
  ['walks to a game', 'canvas', '<button draggable="true" aria-pressed="false">Red 7</button>', false],
  ['listens', 'body', `<div role="toolbar">${MUTE}</div>`, false],
  ['has pressed something else', 'a', '<button data-toggle="talk">Mute</button>', false],
  ['ticks one thing after the other', 'a', '<button aria-pressed="false">Comedy</button>', true],
])('who %s: the next key after a mouse press', (_who, focused, pressed, hasFocus, isPhone = false) => {
  vi.stubGlobal('matchMedia', () => ({ matches: !isPhone }));
  expect(press(pressed, focused).hasFocus).toBe(hasFocus);
});

test.each([
  ['a link', '<a href="/soup">Soup</a>'],
  ['a picture', '<button><img src="soup.webp"></button>'],
  ['a slider', '<input type="range">'],
])('%s is dragged as ever in the middle of a message, which has the keyboard after that', (_what, html) => {
  vi.stubGlobal('matchMedia', () => ({ matches: true }));
  expect(press(html, HALF_SAID)).toEqual({ isTaken: true, hasFocus: false });
});

test('whoever writes and scrolls by the bar writes on', () => {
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

/** Half a message has the focus. */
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

test('whoever presses a text in the middle of a message writes on, after what was selected there', () => {
  const { field, text, dispatch } = readBeside();
  field.select();
  dispatch('mousedown');
  text.focus();
  dispatch('mouseup');
  expect([document.activeElement, field.selectionStart]).toEqual([field, field.value.length]);
});

test('whoever selects something in the middle of a message can copy that, and then writes on', () => {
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

test('the Shift key selects nothing in the message that is half written', () => {
  const { dispatch } = readBeside();
  expect([dispatch('mousedown', { shiftKey: true }), dispatch('mousedown')]).toEqual([false, true]);
});
