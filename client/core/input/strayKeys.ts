import { isTextField } from '../settings/keybinds.ts';
import { ignoreEvent, logIgnored } from './ignoreEvent.ts';
import { getControlText, TOO_SOON_MS } from './presses.ts';

/** If a key follows a change of focus faster than this, the user pressed it before they could see the change. */
const UNSEEN_MS = 300;

/** True if a held Enter key continues to add line breaks, as its first press did. */
const isAddingLines = (first: KeyboardEvent | undefined, { target, shiftKey }: KeyboardEvent): boolean =>
  target instanceof HTMLTextAreaElement &&
  first?.target === target &&
  first.shiftKey === shiftKey &&
  !first.defaultPrevented;

/**
 * Describes a control that is pressed by a key, to notice if the next key would press something else: the same control with
 * another text, or a control in a new dialog.
 */
const getPressed = (control: Element) => ({
  control,
  words: getControlText(control),
  dialog: control.closest('[aria-modal="true"]'),
});

type Pressed = ReturnType<typeof getPressed>;

const isOther = (last: Pressed, next: Pressed): boolean =>
  next.control === last.control
    ? next.words !== last.words
    : next.dialog !== null && next.dialog !== last.dialog;

/**
 * Ignores keys that would press something by accident, on the whole page:
 * - Enter and Escape that are held, after their first press
 * - Enter that ends an IME composition
 * - a second Enter right after the first one has moved the focus to a half-written text, or back to the button that opened the form
 * - a second Enter or Space on something that the first one has made appear
 *
 * Returns a function that stops it.
 */
export function ignoreStrayKeys(): () => void {
  let enter: KeyboardEvent | undefined;
  /** True after Enter, until the user does anything else. */
  let isAfterEnter = false;
  /** When the focus last moved after Enter. */
  let focusMovedAt = Number.NEGATIVE_INFINITY;
  /** The control that had the focus before a text field. It gets the focus back when the form is done. */
  let opener: EventTarget | undefined;
  /**
   * The last control pressed by a key, until the user does anything else. `at` is when it was pressed, or
   * when the focus last moved.
   */
  let pressed: (Pressed & { at: number }) | undefined;

  /** After a click, a tap or some typing, the user has seen where the focus is. */
  const forget = () => {
    isAfterEnter = false;
    pressed = undefined;
  };
  const onFocus = ({ target, relatedTarget }: FocusEvent) => {
    if (isTextField(target) && relatedTarget && !isTextField(relatedTarget)) opener = relatedTarget;
    const now = performance.now();
    focusMovedAt = isAfterEnter ? now : Number.NEGATIVE_INFINITY;
    if (pressed) pressed.at = now;
  };
  const onKey = (event: KeyboardEvent) => {
    const isSecond =
      isAfterEnter &&
      (isTextField(event.target) || event.target === opener) &&
      event.timeStamp - focusMovedAt < (event.target === opener ? UNSEEN_MS : TOO_SOON_MS);
    isAfterEnter = event.key === 'Enter';
    const isPress = isAfterEnter || (event.key === ' ' && !isTextField(event.target));
    if (!event.repeat && event.target instanceof Element) {
      const next = getPressed(event.target);
      if (isPress && pressed && event.timeStamp - pressed.at < UNSEEN_MS && isOther(pressed, next))
        return ignoreEvent(event, 'the last key had only just put its target there');
      pressed = isPress ? { ...next, at: performance.now() } : undefined;
    }
    // A held Escape key would close one layer after the other, and unsaved changes with them.
    if (event.key === 'Escape' && event.repeat) ignoreEvent(event, 'the key is held');
    if (event.key !== 'Enter') return;
    // In Safari, the IME composition has already ended here, and only the key code 229 shows that there was one. Android
    // also sends this code for other keys.
    if (event.keyCode === 229) {
      event.stopImmediatePropagation();
      logIgnored('Enter', 'it belongs to a character that is being composed');
    } else if (isSecond) ignoreEvent(event, 'the last Enter had only just moved the focus there');
    else if (!event.repeat) enter = event;
    else if (!isAddingLines(enter, event)) ignoreEvent(event, 'the key is held');
  };
  const end = new AbortController();
  const options = { capture: true, signal: end.signal };
  for (const act of ['pointerdown', 'input']) window.addEventListener(act, forget, options);
  window.addEventListener('focusin', onFocus, options);
  window.addEventListener('keydown', onKey, options);
  return () => end.abort();
}
