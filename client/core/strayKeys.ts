import { swallow, TOO_SOON_MS, wordsOf } from './presses.ts';
import { takesText } from './settings/keybinds.ts';

/** A key that comes sooner after the focus has moved was pressed before anyone could see the change. */
const UNSEEN_MS = 300;

/** Whether the Enter key that is held goes on with the lines which it has begun. */
const writesLines = (first: KeyboardEvent | undefined, { target, shiftKey }: KeyboardEvent): boolean =>
  target instanceof HTMLTextAreaElement &&
  first?.target === target &&
  first.shiftKey === shiftKey &&
  !first.defaultPrevented;

const dialogAround = (element: Element) => element.closest('[aria-modal="true"]');

/** What a press has met. The same button may say something else by the next one, and a new dialog begins with another. */
const metBy = (control: Element) => ({ control, words: wordsOf(control), dialog: dialogAround(control) });

type Met = ReturnType<typeof metBy>;

const isOther = (last: Met, next: Met): boolean =>
  next.control === last.control
    ? next.words !== last.words
    : next.dialog !== null && next.dialog !== last.dialog;

/**
 * The Enter and Escape keys press once however long they are held, and Enter not at all when it ends the composing of a
 * character, or has just led to a text that was half written before, or back to what had opened the form. Nor does a second key
 * count that meets what the first one has only just brought. Gives the function that ends it.
 */
export function ignoreStrayKeys(): () => void {
  let enter: KeyboardEvent | undefined;
  /** Nothing was done since the Enter key. */
  let isAfterEnter = false;
  /** When the focus came where it is because of that. */
  let ledAt = Number.NEGATIVE_INFINITY;
  /** What the focus went from to a text, and goes back to when the form around that is done. */
  let opener: EventTarget | undefined;
  /** What a key has pressed, while nothing was done since, and when that, or what came of it, last moved the focus. */
  let pressed: (Met & { at: number }) | undefined;

  /** Whoever presses or writes something else has seen where they are. */
  const forget = () => {
    isAfterEnter = false;
    pressed = undefined;
  };
  const onFocus = ({ target, relatedTarget }: FocusEvent) => {
    if (takesText(target) && relatedTarget && !takesText(relatedTarget)) opener = relatedTarget;
    const now = performance.now();
    ledAt = isAfterEnter ? now : Number.NEGATIVE_INFINITY;
    if (pressed) pressed.at = now;
  };
  const onKey = (event: KeyboardEvent) => {
    const isSecond =
      isAfterEnter &&
      (takesText(event.target) || event.target === opener) &&
      event.timeStamp - ledAt < (event.target === opener ? UNSEEN_MS : TOO_SOON_MS);
    isAfterEnter = event.key === 'Enter';
    const isPress = isAfterEnter || (event.key === ' ' && !takesText(event.target));
    const isUnseen = (since: number) => event.timeStamp - since < UNSEEN_MS;
    if (!event.repeat && event.target instanceof Element) {
      const met = metBy(event.target);
      if (isPress && pressed && isUnseen(pressed.at) && isOther(pressed, met)) return swallow(event);
      pressed = isPress ? { ...met, at: performance.now() } : undefined;
    }
    // Held, it would close one layer after the other, with all that is not saved there.
    if (event.key === 'Escape' && event.repeat) swallow(event);
    if (event.key !== 'Enter') return;
    // Safari's composing is over by then, and only the number tells. Android gives it to other keys as well.
    if (event.keyCode === 229) event.stopImmediatePropagation();
    else if (isSecond) swallow(event);
    else if (!event.repeat) enter = event;
    else if (!writesLines(enter, event)) swallow(event);
  };
  const end = new AbortController();
  const options = { capture: true, signal: end.signal };
  for (const act of ['pointerdown', 'input']) window.addEventListener(act, forget, options);
  window.addEventListener('focusin', onFocus, options);
  window.addEventListener('keydown', onKey, options);
  return () => end.abort();
}
