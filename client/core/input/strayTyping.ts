import { canWrite } from '../settings/keybinds.ts';

/** Letters that follow each other faster than this belong to one word. */
const WORD_MS = 1_000;

/** How long a letter that would turn on a microphone or camera waits for a second one, which would make it a word. */
const SECOND_LETTER_MS = 300;

let last: KeyboardEvent | undefined;
let previous: KeyboardEvent | undefined;
if (typeof window !== 'undefined')
  window.addEventListener(
    'keydown',
    event => {
      [previous, last] = [last, event];
    },
    true,
  );

/** True for a character that no shortcut has handled. When browsers autofill a form, they send events without a `key`. */
const isText = (event: KeyboardEvent | undefined): event is KeyboardEvent =>
  event?.key?.length === 1 && canWrite(event) && !event.defaultPrevented;

/**
 * Runs the shortcut of a single letter, unless the letter is part of a word: people also type without noticing that no text
 * field has the focus. `isOpening` is true if the shortcut turns on a microphone, a camera or a shared screen.
 */
export function runUnlessTyping(event: KeyboardEvent, isOpening: boolean, act: () => void): void {
  const isInWord =
    isText(previous) && previous.target === event.target && event.timeStamp - previous.timeStamp < WORD_MS;
  if (isInWord) return;
  event.preventDefault();
  const actIfAlone = () => {
    if (last === event || !isText(last)) act();
  };
  if (isOpening) setTimeout(actIfAlone, SECOND_LETTER_MS);
  else act();
}
