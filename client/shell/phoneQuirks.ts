import { keepsFocusOnPress } from '#core/input/mouseFocus.ts';
import { combineStops } from '#core/listeners.ts';

/** If less than this is covered, the browser's own bars are the reason, and not the keyboard. */
const KEYBOARD_PX = 120;

/** A phone in landscape has less height than this left when its keyboard is open. */
const LOW_PX = 300;

/**
 * Safari shows the keyboard over the page and pushes the page up. This function makes the page end above the keyboard, as
 * in other browsers, unless the user has zoomed in.
 */
function keepAboveKeyboard(): () => void {
  const view = window.visualViewport;
  if (!view) return () => undefined;
  const root = document.documentElement;
  const fit = () => {
    const isZoomed = view.scale > 1.01;
    root.toggleAttribute('data-low', !isZoomed && view.height < LOW_PX);
    const covered = isZoomed ? 0 : root.clientHeight - view.height;
    if (covered < KEYBOARD_PX) {
      root.style.removeProperty('--keyboard');
      return;
    }
    const keyboard = `${Math.round(covered)}px`;
    const isNew = root.style.getPropertyValue('--keyboard') !== keyboard;
    root.style.setProperty('--keyboard', keyboard);
    // Safari has moved the whole page to show the field. This is undone here, so the field may have to scroll into
    // view inside the shorter page.
    if (isNew) document.activeElement?.scrollIntoView({ block: 'nearest' });
    window.scrollTo(0, 0);
  };
  view.addEventListener('resize', fit);
  view.addEventListener('scroll', fit);
  return () => {
    view.removeEventListener('resize', fit);
    view.removeEventListener('scroll', fit);
  };
}

/**
 * Focuses the pressed button, which Safari doesn't do by itself. Otherwise a dialog that the button opens wouldn't know
 * where to return the focus.
 */
function focusPressed(): () => void {
  const focus = ({ target, isTrusted }: MouseEvent) => {
    const button = target instanceof Element && target.closest('button');
    if (button && isTrusted && document.activeElement === document.body && !keepsFocusOnPress(button))
      button.focus({ preventScroll: true });
  };
  document.addEventListener('click', focus, true);
  return () => document.removeEventListener('click', focus, true);
}

/** Corrects what Safari does differently. Returns a function that stops this. */
export const fixSafari = () => combineStops([keepAboveKeyboard(), focusPressed()]);
