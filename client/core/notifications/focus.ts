import { createListeners } from '../listeners.ts';

/** Tracks whether the user is at this window, and which direct conversation they see there. */

/** After this long without input, the user counts as away, even if the window still has the focus. */
const AWAY_AFTER_MS = 300_000;

const hasPage = typeof document !== 'undefined';
let hasFocus = hasPage && !document.hidden && document.hasFocus();
let isIdle = false;
let isActive = hasFocus;
const changed = createListeners<[isActive: boolean]>();

/** True if the window has the focus and there was input recently. Then what is on screen counts as read. */
export const isUserActive = () => isActive;

/** Calls back with every change. Returns a function that unsubscribes. */
export const subscribeUserActive = changed.add;

/**
 * Messages on screen only count as seen after this long, because someone who returns by clicking a notification is
 * taken elsewhere immediately.
 */
export const MIN_VISIBLE_MS = 300;

/** The direct conversation that the user sees, in any view. */
let visibleId: string | null = null;
export const getVisibleConversation = () => visibleId;
export function setVisibleConversation(conversationId: string | null): void {
  visibleId = conversationId;
}

/** True while a call or a 3D room covers the app. Notifications are shown then, even if the user is here. */
let forceNotify = false;
export const isForceNotify = () => forceNotify;
export function setForceNotify(on: boolean): void {
  forceNotify = on;
}

function update(): void {
  const now = hasFocus && !isIdle;
  if (now === isActive) return;
  isActive = now;
  changed.emit(now);
}

let idle: ReturnType<typeof setTimeout> | undefined;
function handleInput(): void {
  clearTimeout(idle);
  isIdle = false;
  idle = setTimeout(() => {
    isIdle = true;
    update();
  }, AWAY_AFTER_MS);
  update();
}

/**
 * The page gets no event when the user leaves the window from an embedded player, or returns to the player. So the
 * focus is checked this often.
 */
const CHECK_EVERY_MS = 2_000;
let playerTimer: ReturnType<typeof setInterval> | undefined;

const isInPlayer = () => document.activeElement instanceof HTMLIFrameElement;
const hasWindow = () => !document.hidden && document.hasFocus();

/** A click into an embedded player takes the focus from the page, but not from the window. */
function handleBlur(): void {
  clearInterval(playerTimer);
  hasFocus = isInPlayer() && hasWindow();
  update();
  if (isInPlayer()) playerTimer = setInterval(watchPlayer, CHECK_EVERY_MS);
}

function watchPlayer(): void {
  if (!isInPlayer()) {
    // The page receives focus events again.
    clearInterval(playerTimer);
    // If a player is removed while it has the focus, Chromium focuses nothing until the next click.
    if (hasFocus && !hasWindow()) window.focus();
  }
  if (hasWindow() === hasFocus) return;
  hasFocus = !hasFocus;
  handleInput();
}

if (hasPage) {
  const options = { capture: true, passive: true };
  const handleFocus = () => {
    hasFocus = !document.hidden;
    handleInput();
  };
  handleInput();
  for (const input of ['mousemove', 'wheel', 'touchstart'])
    window.addEventListener(input, handleInput, options);
  // Some systems lose the focus event, but a click or a key also shows that the user is here.
  for (const press of ['pointerdown', 'keydown']) window.addEventListener(press, handleFocus, options);
  window.addEventListener('focus', handleFocus);
  window.addEventListener('blur', handleBlur);
  document.addEventListener('visibilitychange', () => {
    hasFocus = hasWindow();
    handleInput();
  });
}
