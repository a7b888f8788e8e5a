import { type RefObject, useLayoutEffect } from 'react';

/** After a longer pause, the user has finished the sentence or is reading. */
const SENTENCE_MS = 2_000;

/** Fields that send text to someone. While sending, they are read-only or disabled, and close afterwards. */
const MESSAGE = '[enterkeyhint="send"]:not([readonly], :disabled)';

let last: Element | null = null;
let left: Element | undefined;
let written: Event | undefined;
if (typeof document !== 'undefined') {
  document.addEventListener('focusin', ({ target, relatedTarget }) => {
    last = target instanceof Element ? target : null;
    // Not on phones, where focusing the text again would open the keyboard.
    const isByMouse = !last?.matches(':focus-visible') && matchMedia('(hover: hover)').matches;
    // Only for messages. In a form, the user continues from the control they pressed.
    const isMessage = relatedTarget instanceof HTMLTextAreaElement && relatedTarget.enterKeyHint === 'send';
    left = isByMouse && isMessage ? relatedTarget : undefined;
  });
  document.addEventListener('input', event => {
    written = event;
  });
}

/** Returns the focused element, or the last one if it was removed or disabled. */
export const lastFocused = () => last;

/** Returns the message field that lost the focus to the last mouse press. */
export const leftText = () => left;

/** True if the user is in the middle of a sentence in the focused field. */
export const isWriting = () =>
  written !== undefined &&
  written.target === document.activeElement &&
  performance.now() - written.timeStamp < SENTENCE_MS;

/**
 * True if the user can continue typing in `next` after a view closes. If they were writing a message in that view, the rest
 * of it must not go to someone else.
 */
export function mayWriteOn(next: Element): boolean {
  const isBegun = last?.matches(MESSAGE) && 'value' in last && `${last.value}`.trim() !== '';
  return !isBegun || next === last || !next.matches(MESSAGE);
}

export function ancestorsOf(element: Element | null | undefined): readonly HTMLElement[] {
  const parent = element?.parentElement;
  return parent && parent !== document.body ? [parent, ...ancestorsOf(parent)] : [];
}

/**
 * Makes Tab continue from an element. If the element can't normally be focused, it shows no focus ring. Doesn't scroll, so
 * the text the user is reading stays visible.
 */
export function focusNear(place: HTMLElement | null | undefined): void {
  // The page has the focus anyway if nothing else does.
  if (!place || place === document.body) return;
  if (place.tabIndex < 0 && !place.hasAttribute('tabindex')) {
    place.tabIndex = -1;
    place.style.outline = 'none';
    const forget = () => {
      place.removeAttribute('tabindex');
      place.style.outline = '';
    };
    place.addEventListener('blur', forget, { once: true });
  }
  place.focus({ preventScroll: true });
}

/** Moves the focus to the main content, for something that was opened from elsewhere. */
export const focusMain = (): void => focusNear(document.querySelector('main'));

/**
 * For a part of the page that comes and goes by itself, such as the screen of a call. If it disappears while it has the
 * focus, the area around it gets the focus. With `takesFree`, it gets the focus when it appears, if nothing else has it.
 */
export function useFocusHandover(part: RefObject<HTMLElement | null>, takesFree = false): void {
  useLayoutEffect(() => {
    const element = part.current;
    const around = ancestorsOf(element);
    if (takesFree && document.activeElement === document.body) focusNear(element);
    return () => {
      if (!element?.contains(last)) return;
      // Only then is it clear what else was removed, and whether the same screen has opened elsewhere.
      setTimeout(() => {
        if (document.activeElement !== document.body) return;
        const heir = around.find(({ isConnected }) => isConnected);
        if (heir && !heir.querySelector('main')) focusNear(heir);
        else focusMain();
      });
    };
  }, [part, takesFree]);
}
