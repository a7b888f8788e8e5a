import { ignoreFailure } from '../async.ts';
import { getHub, subscribeHubUp } from '../hub/chatHub.ts';
import { onFocusChange } from '../notices/focus.ts';

/** Without input for this long, the user is away. */
const AWAY_AFTER_MS = 300_000;

const INPUTS = ['mousemove', 'mousedown', 'keydown', 'wheel', 'touchstart'] as const;

let isInstalled = false;
/** On every new connection the server starts from "present". */
let isAway = false;
let idleTimer: ReturnType<typeof setTimeout> | undefined;

function tell(): void {
  const hub = getHub();
  if (hub.state !== 'Connected') return;
  void ignoreFailure(hub.invoke('SetAway', isAway), 'the next change is sent again');
}

function setAway(away: boolean): void {
  if (away === isAway) return;
  isAway = away;
  tell();
}

function markActive(): void {
  setAway(false);
  clearTimeout(idleTimer);
  idleTimer = setTimeout(setAway, AWAY_AFTER_MS, true);
}

const markAway = () => setAway(true);

function lookAtPage(): void {
  if (document.hidden) markAway();
  else markActive();
}

/** Tells the server whether the user is at the keyboard. Gives the function that ends it. */
export function startAwayTracker(): () => void {
  if (isInstalled) return () => undefined;
  isInstalled = true;
  const listening = new AbortController();
  const { signal } = listening;
  for (const input of INPUTS) window.addEventListener(input, markActive, { passive: true, signal });
  const stopFocus = onFocusChange(isFocused => (isFocused ? markActive() : markAway()));
  document.addEventListener('visibilitychange', lookAtPage, { signal });
  idleTimer = setTimeout(setAway, AWAY_AFTER_MS, true);
  const stopRepeating = subscribeHubUp(() => {
    if (isAway) tell();
  });
  return () => {
    isInstalled = false;
    stopRepeating();
    stopFocus();
    listening.abort();
    clearTimeout(idleTimer);
  };
}
