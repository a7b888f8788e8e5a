import { keepsFocusOnPress } from '#core/input/mouseFocus.ts';
import { combineStops } from '#core/listeners.ts';

/** What is covered less than this is covered by the browser's own bars. */
const KEYBOARD_PX = 120;

/** Less height than this is left on a phone on its side, once the keyboard is up. */
const LOW_PX = 300;

/**
 * Safari lays the keyboard over the page and pushes the page up. The page ends above it instead, as in other browsers,
 * unless somebody has zoomed in.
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
    // Safari had moved the whole page for the sake of the field. Now that this ends higher up, the field may have to move
    // inside what scrolls around it.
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

/** In Safari a pressed button gets no focus, so that nobody could tell where to bring it back to. */
function focusPressed(): () => void {
  const focus = ({ target, isTrusted }: MouseEvent) => {
    const button = target instanceof Element && target.closest('button');
    if (button && isTrusted && document.activeElement === document.body && !keepsFocusOnPress(button))
      button.focus({ preventScroll: true });
  };
  document.addEventListener('click', focus, true);
  return () => document.removeEventListener('click', focus, true);
}

/** Makes up for what Safari does differently. Gives the function that ends it. */
export const fixSafari = () => combineStops([keepAboveKeyboard(), focusPressed()]);
