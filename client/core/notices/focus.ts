import { listeners } from '../listeners.ts';

/** What counts as seen: whether the window has the focus, and what covers or shows the direct messages. */

const hasPage = typeof document !== 'undefined';
let focused = hasPage && !document.hidden && document.hasFocus();
const changed = listeners<[focused: boolean]>();

export const isWindowFocused = () => focused;

/** Calls back with every change. Gives the function that stops it. */
export const onFocusChange = changed.add;

/** The direct messages are on screen. */
let chatVisible = false;
export const isChatVisible = () => chatVisible;
export function setChatVisible(on: boolean): void {
  chatVisible = on;
}

/** A call or a 3D room covers the app's own views, so nothing in them is seen even though the window has the focus. */
let forceNotify = false;
export const isForceNotify = () => forceNotify;
export function setForceNotify(on: boolean): void {
  forceNotify = on;
}

function setFocused(now: boolean): void {
  if (now === focused) return;
  focused = now;
  changed.call(now);
}

if (hasPage) {
  const onInput = () => setFocused(!document.hidden);
  window.addEventListener('focus', onInput);
  window.addEventListener('blur', () => setFocused(false));
  document.addEventListener('visibilitychange', () => setFocused(!document.hidden && document.hasFocus()));
  // Some systems lose the focus event: whoever clicks or types here is here.
  window.addEventListener('pointerdown', onInput, { capture: true });
  window.addEventListener('keydown', onInput, { capture: true });
}
