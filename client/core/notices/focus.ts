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

/** Who leaves the window from within a player of another site is not told to this page: it has to look. */
const LOOK_EVERY_MS = 2_000;
let looking: ReturnType<typeof setInterval> | undefined;

/** A click into such a player takes the focus from the page, but not from the window. */
function leavePage(): void {
  clearInterval(looking);
  const isInPlayer = document.activeElement instanceof HTMLIFrameElement && document.hasFocus();
  setFocused(isInPlayer && !document.hidden);
  if (isInPlayer) looking = setInterval(leavePage, LOOK_EVERY_MS);
}

if (hasPage) {
  const onInput = () => setFocused(!document.hidden);
  window.addEventListener('focus', onInput);
  window.addEventListener('blur', leavePage);
  document.addEventListener('visibilitychange', () => setFocused(!document.hidden && document.hasFocus()));
  // Some systems lose the focus event: whoever clicks or types here is here.
  window.addEventListener('pointerdown', onInput, { capture: true });
  window.addEventListener('keydown', onInput, { capture: true });
}
