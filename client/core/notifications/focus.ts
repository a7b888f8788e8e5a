import { createListeners } from '../listeners.ts';

/** Whether somebody sits before this window, and which direct conversation they see there. */

/** A window may keep the focus while the user is away: after this long without a press or movement, they are. */
const AWAY_AFTER_MS = 300_000;

const hasPage = typeof document !== 'undefined';
let hasFocus = hasPage && !document.hidden && document.hasFocus();
let isIdle = false;
let isHere = hasFocus;
const changed = createListeners<[isHere: boolean]>();

/** The window has the focus, and somebody has touched it lately: what is on screen is read. */
export const isUserActive = () => isHere;

/** Calls back with every change. Gives the function that stops it. */
export const subscribeUserActive = changed.add;

/** Who comes back by a notification is led on at once. What was open before is seen once they have stayed for this long. */
export const MIN_VISIBLE_MS = 300;

/** The direct conversation before the user's eyes, wherever it is drawn. */
let shownId: string | null = null;
export const getVisibleConversation = () => shownId;
export function setVisibleConversation(conversationId: string | null): void {
  shownId = conversationId;
}

/** A call or a 3D room covers the app's own views, so nothing in them is seen even though the user is here. */
let forceNotify = false;
export const isForceNotify = () => forceNotify;
export function setForceNotify(on: boolean): void {
  forceNotify = on;
}

function look(): void {
  const now = hasFocus && !isIdle;
  if (now === isHere) return;
  isHere = now;
  changed.call(now);
}

let idle: ReturnType<typeof setTimeout> | undefined;
function touch(): void {
  clearTimeout(idle);
  isIdle = false;
  idle = setTimeout(() => {
    isIdle = true;
    look();
  }, AWAY_AFTER_MS);
  look();
}

/** When the user leaves the window from within an embedded player, or comes back there, this page gets no event: it has to look. */
const LOOK_EVERY_MS = 2_000;
let looking: ReturnType<typeof setInterval> | undefined;

const isInPlayer = () => document.activeElement instanceof HTMLIFrameElement;
const hasWindow = () => !document.hidden && document.hasFocus();

/** A click into such a player takes the focus from the page, but not from the window. */
function leavePage(): void {
  clearInterval(looking);
  hasFocus = isInPlayer() && hasWindow();
  look();
  if (isInPlayer()) looking = setInterval(watchPlayer, LOOK_EVERY_MS);
}

function watchPlayer(): void {
  if (!isInPlayer()) {
    // From now on the page's own events tell.
    clearInterval(looking);
    // When a player is taken away with the focus in it, Chromium gives that to nothing, until the next press.
    if (hasFocus && !hasWindow()) window.focus();
  }
  if (hasWindow() === hasFocus) return;
  hasFocus = !hasFocus;
  touch();
}

if (hasPage) {
  const options = { capture: true, passive: true };
  const arrive = () => {
    hasFocus = !document.hidden;
    touch();
  };
  touch();
  for (const input of ['mousemove', 'wheel', 'touchstart']) window.addEventListener(input, touch, options);
  // Some systems lose the focus event: a click or a key also shows that the user is here.
  for (const press of ['pointerdown', 'keydown']) window.addEventListener(press, arrive, options);
  window.addEventListener('focus', arrive);
  window.addEventListener('blur', leavePage);
  document.addEventListener('visibilitychange', () => {
    hasFocus = hasWindow();
    touch();
  });
}
