import { type RefObject, useLayoutEffect } from 'react';

/** After a longer pause, the user has finished the sentence or is reading. */
const SENTENCE_MS = 2_000;

/**
 * Fields for text that is sent to someone. Read-only and disabled fields don't count: they are sending their
 * text, and close afterwards.
 */
const MESSAGE_FIELD = '[enterkeyhint="send"]:not([readonly], :disabled)';

let lastElement: Element | null = null;
let lastInput: Event | undefined;
if (typeof document !== 'undefined') {
  document.addEventListener('focusin', ({ target }) => {
    lastElement = target instanceof Element ? target : null;
  });
  document.addEventListener('input', event => {
    lastInput = event;
  });
}

/** Returns the element that received the focus last, even if it was removed or disabled since. */
export const getLastFocused = () => lastElement;

/** True if the user is in the middle of a sentence in the focused field. */
export const isTyping = () =>
  lastInput !== undefined &&
  lastInput.target === document.activeElement &&
  performance.now() - lastInput.timeStamp < SENTENCE_MS;

/**
 * True if the user can continue typing in `next` after a view closes. If they were writing a message in that view, the rest
 * of it must not go to someone else.
 */
export function canContinueTyping(next: Element): boolean {
  const isStarted =
    lastElement?.matches(MESSAGE_FIELD) && 'value' in lastElement && `${lastElement.value}`.trim() !== '';
  return !isStarted || next === lastElement || !next.matches(MESSAGE_FIELD);
}

export function getAncestors(element: Element | null | undefined): readonly HTMLElement[] {
  const parent = element?.parentElement;
  return parent && parent !== document.body ? [parent, ...getAncestors(parent)] : [];
}

/**
 * Makes Tab continue from an element. If the element can't normally be focused, it shows no focus ring. Doesn't scroll, so
 * the text the user is reading stays visible.
 */
export function focusNear(element: HTMLElement | null | undefined): void {
  // `body` is the active element anyway if no other element has the focus.
  if (!element || element === document.body) return;
  if (element.tabIndex < 0 && !element.hasAttribute('tabindex')) {
    element.tabIndex = -1;
    element.style.outline = 'none';
    const reset = () => {
      element.removeAttribute('tabindex');
      element.style.outline = '';
    };
    element.addEventListener('blur', reset, { once: true });
  }
  element.focus({ preventScroll: true });
}

/** Moves the focus to the main content, after something was opened there from elsewhere. */
export const focusMain = (): void => focusNear(document.querySelector('main'));

/**
 * For a part of the page that appears and disappears by itself, such as the screen of a call. If it disappears
 * while it has the focus, the area around it gets the focus. With `takesFreeFocus`, it gets the focus when it
 * appears, if nothing else has it.
 */
export function useFocusHandover(part: RefObject<HTMLElement | null>, takesFreeFocus = false): void {
  useLayoutEffect(() => {
    const element = part.current;
    const ancestors = getAncestors(element);
    if (takesFreeFocus && document.activeElement === document.body) focusNear(element);
    return () => {
      if (!element?.contains(lastElement)) return;
      // Waits until it's clear which other elements were removed, and whether the same screen has opened elsewhere.
      setTimeout(() => {
        if (document.activeElement !== document.body) return;
        const ancestor = ancestors.find(({ isConnected }) => isConnected);
        if (ancestor && !ancestor.querySelector('main')) focusNear(ancestor);
        else focusMain();
      });
    };
  }, [part, takesFreeFocus]);
}
