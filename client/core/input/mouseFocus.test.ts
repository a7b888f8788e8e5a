// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest';
import { keepFocusOnMousePress } from './mouseFocus.ts';

// The listeners are on `window`, so they stay when a test replaces the content of the body.
keepFocusOnMousePress();
afterEach(() => {
  vi.unstubAllGlobals();
});

const MESSAGE = '.started';
const EMPTY = '.empty';
const TITLE = '[name="title"]';
const MUTE = '<button data-talk-button><i>Mute</i></button>';
/**
 * The press lands on the image, and `keepsFocusOnPress` checks for content before it checks for
 * buttons. So this button keeps the focus in the field only while a message is half-written.
 */
const PICTURE = '<button><img></button>';

const FIELDS = `
  <textarea class="started" enterkeyhint="send" placeholder="Message">Who brings</textarea>
  <textarea class="empty" enterkeyhint="send" placeholder="Message"></textarea>
  <input name="title">`;

test.each<[who: string, focused: string, pressed: string, takesFocus: boolean, isPhone?: boolean]>([
  ['writes a message and presses a button', MESSAGE, '<button>1 reply</button>', false],
  ['writes a message and opens a picture', MESSAGE, PICTURE, false],
  ['writes a message and goes to another field', MESSAGE, '<input>', true],
  ['writes a message and drags a tile', MESSAGE, '<button draggable="true">Red 7</button>', true],
  ['writes a message on a phone and mutes', MESSAGE, MUTE, true, true],
  ['is about to write and presses a button', EMPTY, '<button>1 reply</button>', false],
  ['has written nothing and drags a picture', EMPTY, PICTURE, true],
  ['fills in a form and presses a button', TITLE, '<button>Next</button>', true],
  ['fills in a form and mutes', TITLE, MUTE, false],
  ['only listens and mutes', 'body', MUTE, false],
])(
  'a press takes the focus only where it should: someone %s',
  (_who, focused, pressed, takesFocus, isPhone) => {
    // On a phone no media query matches, so `hasOwnKeyboard` is false and even a talk button takes
    // the focus.
    vi.stubGlobal('matchMedia', () => ({ matches: !isPhone }));
    document.body.innerHTML = `${FIELDS}<p>${pressed}</p>`;
    document.querySelector<HTMLElement>(focused)?.focus();
    const control = document.querySelector('p > *');
    const press = new MouseEvent('mousedown', { bubbles: true, cancelable: true });
    // `dispatchEvent` returns false if a listener has called `preventDefault`, which stops the
    // browser from moving the focus on `mousedown`. So true means that the press takes the focus.
    // The event starts at the inner element, as a real press would.
    expect((control?.firstElementChild ?? control)?.dispatchEvent(press)).toBe(takesFocus);
  },
);
