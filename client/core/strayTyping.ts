import { swallow } from './presses.ts';
import { canWrite, takesText } from './settings/keybinds.ts';

/** Keys that follow each other faster than this write one text. */
const PAUSE_MS = 1_000;

/** How long a letter waits for a second one, with which it would begin a word. */
const SECOND_LETTER_MS = 300;

/** What the Space and Enter keys press. Elsewhere they scroll, or are a view's own. */
const CONTROLS = 'a, button, input, summary, [role="button"]';

/** Browsers that fill in a form tell of keys without a name. */
const CHARACTER = /^.$/u;

/** These choose what the next key is for. */
const STEERING = /^(Tab|Enter|Escape|Home|End|Arrow.+|Page.+)$/;

type Letter = {
  readonly event: KeyboardEvent;
  /** It went into a text field, or came right after text. */
  readonly isTyped: boolean;
};

let last: Letter | undefined;
/** The last key that came right after text. */
let stray: KeyboardEvent | undefined;
/** The Space key that is held, or was last. */
let space: KeyboardEvent | undefined;
/** What a letter opens unless a second one follows. */
let opening: ReturnType<typeof setTimeout> | undefined;
/** That letter. For the next key alone it counts as text. */
let waiting: Letter | undefined;

/** A letter that was a shortcut, or has chosen from a list, is no text: what uses one prevents the browser's own use. */
const isAfterText = ({ timeStamp }: KeyboardEvent): boolean =>
  last !== undefined &&
  timeStamp - last.event.timeStamp < PAUSE_MS &&
  (last.isTyped || last === waiting || !last.event.defaultPrevented);

/** Whether the Space key that is held, or let go, was pressed for something else. */
const isOthersSpace = ({ key, target }: KeyboardEvent): boolean =>
  key === ' ' && (space?.target !== target || space.defaultPrevented);

function onKeyDown(event: KeyboardEvent): void {
  const { key, keyCode, repeat, target } = event;
  if (key === ' ' && !repeat) space = event;
  const isInField = takesText(target);
  const isPress = !isInField && (key === ' ' || key === 'Enter');
  if (!isPress && STEERING.test(key)) last = undefined;
  if (!canWrite(event)) return;

  const isStray = repeat ? isOthersSpace(event) : isAfterText(event);
  if (isStray) stray = event;
  if (isPress) {
    if (!isStray) return;
    clearTimeout(opening);
    if (target instanceof Element && target.matches(CONTROLS)) swallow(event);
    // While a character is composed, and on Android always, only this number tells that something is typed.
  } else if (!repeat && (CHARACTER.test(key) || keyCode === 229)) {
    clearTimeout(opening);
    last = { event, isTyped: isInField || (isStray && last !== waiting) };
  }
}

/** Firefox presses a button when the key is let go over it, whatever has used or swallowed it before. */
function onKeyUp(event: KeyboardEvent): void {
  if (isOthersSpace(event)) event.preventDefault();
}

function beginAnew(): void {
  last = undefined;
}

/**
 * A key that belongs to a word presses nothing, all over the page: people type on when the keyboard has left their text
 * field, or never was there. Right after a letter that went into one, or that nothing has used, the Space and Enter keys
 * press no control. Gives the function that ends it.
 */
export function ignoreStrayTyping(): () => void {
  const end = new AbortController();
  const options = { capture: true, signal: end.signal };
  window.addEventListener('keydown', onKeyDown, options);
  window.addEventListener('keyup', onKeyUp, options);
  window.addEventListener('pointerdown', beginAnew, options);
  end.signal.addEventListener('abort', beginAnew);
  return () => end.abort();
}

/**
 * Does what a shortcut of a single key is for, which others would see or hear, unless the key belongs to a word. Call
 * `preventDefault` before: the next key comes after a shortcut then, and not after text. What it opens waits until no second
 * letter has followed: `opens` names the talk in which it would open something, and is asked again then. It gives null for
 * what closes, which must not wait.
 */
export function unlessTyped(event: KeyboardEvent, opens: () => string | null, act: () => void): void {
  if (event === stray) return;
  const talk = opens();
  if (talk === null) {
    act();
    return;
  }
  // For so long it may as well begin a word.
  waiting = last;
  opening = setTimeout(() => {
    waiting = undefined;
    if (opens() === talk) act();
  }, SECOND_LETTER_MS);
}
