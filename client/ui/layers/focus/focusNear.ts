import { type RefObject, useLayoutEffect } from 'react';

/** Who pauses longer than this has finished a sentence, or reads. */
const SENTENCE_MS = 2_000;

/** What sends words to somebody. It takes no more of them while these are on their way, and they close it then. */
const MESSAGE = '[enterkeyhint="send"]:not([readonly], :disabled)';

let last: Element | null = null;
let left: Element | undefined;
let written: Event | undefined;
if (typeof document !== 'undefined') {
  document.addEventListener('focusin', ({ target, relatedTarget }) => {
    last = target instanceof Element ? target : null;
    // On phones, the keyboard would come up with the text.
    const isByMouse = !last?.matches(':focus-visible') && matchMedia('(hover: hover)').matches;
    // In a form, one goes on from what was pressed.
    const isMessage = relatedTarget instanceof HTMLTextAreaElement && relatedTarget.enterKeyHint === 'send';
    left = isByMouse && isMessage ? relatedTarget : undefined;
  });
  document.addEventListener('input', event => {
    written = event;
  });
}

/** What has the focus, or had it before it was taken away or switched off. */
export const lastFocused = () => last;

/** The message that the last press by mouse has taken the focus from. */
export const leftText = () => left;

/** Whether somebody is in the middle of a sentence, in the field that has the focus. */
export const isWriting = () =>
  written !== undefined &&
  written.target === document.activeElement &&
  performance.now() - written.timeStamp < SENTENCE_MS;

/** Whether one may write on there when a view goes: the rest of a message that was begun in it is for nobody else. */
export function mayWriteOn(next: Element): boolean {
  const isBegun = last?.matches(MESSAGE) && 'value' in last && `${last.value}`.trim() !== '';
  return !isBegun || next === last || !next.matches(MESSAGE);
}

export function ancestorsOf(element: Element | null | undefined): readonly HTMLElement[] {
  const parent = element?.parentElement;
  return parent && parent !== document.body ? [parent, ...ancestorsOf(parent)] : [];
}

/**
 * Lets the next Tab go on from an element. One that takes no keys itself shows no focus ring. What one reads stays in view,
 * though the element may have been scrolled away.
 */
export function focusNear(place: HTMLElement | null | undefined): void {
  // The page has it whenever nothing else does.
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

/** What was opened from elsewhere: the Tab key goes on in it. */
export const focusMain = (): void => focusNear(document.querySelector('main'));

/**
 * For a part of the page that comes and goes by itself, as a call's screen does: when it goes with the focus, what stands
 * around it takes over. With `takesFree`, it begins with the focus if nobody has it.
 */
export function useFocusHandover(part: RefObject<HTMLElement | null>, takesFree = false): void {
  useLayoutEffect(() => {
    const element = part.current;
    const around = ancestorsOf(element);
    if (takesFree && document.activeElement === document.body) focusNear(element);
    return () => {
      if (!element?.contains(last)) return;
      // Only then it is known what else has gone, and whether the same screen has come up elsewhere.
      setTimeout(() => {
        if (document.activeElement !== document.body) return;
        const heir = around.find(({ isConnected }) => isConnected);
        if (heir && !heir.querySelector('main')) focusNear(heir);
        else focusMain();
      });
    };
  }, [part, takesFree]);
}
