import { canWrite, isTextField } from '../settings/keybinds.ts';
import { ignoreEvent, logIgnored } from './ignoreEvent.ts';

/** Keys that follow each other faster than this belong to one text. */
const PAUSE_MS = 1_000;

/** How long a shortcut waits for a second letter, which would show that the user is typing a word. */
const SECOND_LETTER_MS = 300;

/** Controls that the Space and Enter keys press. Elsewhere these keys scroll, or have a meaning of their own in a view. */
const CONTROLS = 'a, button, input, summary, [role="button"]';

const PART_OF_TEXT = 'the key belongs to the text that is being typed';

/** A single character. When browsers autofill a form, they send events without a `key`. */
const CHARACTER = /^.$/u;

/** Keys that move the focus or the cursor. The key after them isn't part of the same text. */
const STEERING = /^(Tab|Enter|Escape|Home|End|Arrow.+|Page.+)$/;

type Letter = {
  readonly event: KeyboardEvent;
  /** True if the letter went into a text field or came right after text. */
  readonly isTyped: boolean;
};

let last: Letter | undefined;
/** The last key that came right after text. It isn't used as a shortcut. */
let stray: KeyboardEvent | undefined;
/** The last press of the Space key, which may still be held. */
let space: KeyboardEvent | undefined;
/** Timer of a shortcut that runs unless a second letter follows. */
let waitingShortcut: ReturnType<typeof setTimeout> | undefined;
/** The letter of the waiting shortcut. It counts as text only for the next key. */
let waiting: Letter | undefined;

/** Letters that were a shortcut or chose from a list don't count as text: their handlers have called `preventDefault`. */
const isAfterText = ({ timeStamp }: KeyboardEvent): boolean =>
  last !== undefined &&
  timeStamp - last.event.timeStamp < PAUSE_MS &&
  (last.isTyped || last === waiting || !last.event.defaultPrevented);

/** True if a held or released Space key was first pressed on another element, or if that press was handled or ignored. */
const isOthersSpace = ({ key, target }: KeyboardEvent): boolean =>
  key === ' ' && (space?.target !== target || space.defaultPrevented);

function cancelWaitingShortcut(): void {
  if (!waitingShortcut) return;
  clearTimeout(waitingShortcut);
  waitingShortcut = undefined;
  logIgnored('shortcut', PART_OF_TEXT);
}

function onKeyDown(event: KeyboardEvent): void {
  const { key, keyCode, repeat, target } = event;
  if (key === ' ' && !repeat) space = event;
  const isInField = isTextField(target);
  const isPress = !isInField && (key === ' ' || key === 'Enter');
  if (!isPress && STEERING.test(key)) last = undefined;
  if (!canWrite(event)) return;

  const isStray = repeat ? isOthersSpace(event) : isAfterText(event);
  if (isStray) stray = event;
  if (isPress) {
    if (!isStray) return;
    cancelWaitingShortcut();
    if (target instanceof Element && target.matches(CONTROLS)) ignoreEvent(event, PART_OF_TEXT);
    // During an IME composition, and always on Android, only the key code 229 shows that something is typed.
  } else if (!repeat && (CHARACTER.test(key) || keyCode === 229)) {
    cancelWaitingShortcut();
    last = { event, isTyped: isInField || (isStray && last !== waiting) };
  }
}

/** Firefox presses a button when the key is released on it, even if something else has handled or ignored the key. */
function onKeyUp(event: KeyboardEvent): void {
  if (isOthersSpace(event)) event.preventDefault();
}

function forgetLastLetter(): void {
  last = undefined;
}

/**
 * Keeps keys that belong to a word from pressing anything, on the whole page. People continue to type after their text field
 * has lost the focus, or without noticing that it never had it. So the Space and Enter keys press no control right after a
 * letter that went into a text field or that triggered nothing. Returns a function that stops it.
 */
export function ignoreStrayTyping(): () => void {
  const end = new AbortController();
  const options = { capture: true, signal: end.signal };
  window.addEventListener('keydown', onKeyDown, options);
  window.addEventListener('keyup', onKeyUp, options);
  window.addEventListener('pointerdown', forgetLastLetter, options);
  end.signal.addEventListener('abort', forgetLastLetter);
  return () => end.abort();
}

/**
 * Runs a single-key shortcut that others would see or hear, unless the key belongs to a word. Call `preventDefault`
 * before this, so that the next key does not count as typed after text. A shortcut that turns on a microphone or
 * camera waits a moment for a second letter. For such a shortcut, `getTalkIfOpening` returns the current talk. It
 * returns null if the shortcut only turns something off, which must not wait. It is called again after the wait,
 * because the talk may have ended.
 */
export function runUnlessTyping(
  event: KeyboardEvent,
  getTalkIfOpening: () => string | null,
  act: () => void,
): void {
  if (event === stray) {
    logIgnored('shortcut', PART_OF_TEXT);
    return;
  }
  const talk = getTalkIfOpening();
  if (talk === null) {
    act();
    return;
  }
  waiting = last;
  waitingShortcut = setTimeout(() => {
    waitingShortcut = undefined;
    waiting = undefined;
    if (getTalkIfOpening() === talk) act();
  }, SECOND_LETTER_MS);
}
