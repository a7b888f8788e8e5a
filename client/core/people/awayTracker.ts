import { HubConnectionState } from '@microsoft/signalr';
import { ignoreFailure } from '../async.ts';
import { getHub } from '../hub/chatHub.ts';

/** Without input for this long, the user is away. */
const AWAY_AFTER_MS = 300_000;

const INPUTS = ['mousemove', 'mousedown', 'keydown', 'wheel', 'touchstart'] as const;

let isInstalled = false;
/** What was said last. The server starts from "present". */
let isAway = false;
let idleTimer: ReturnType<typeof setTimeout> | undefined;

/** Only changes are sent, and one that happens while the hub is down is not sent later. */
function setAway(away: boolean): void {
  if (away === isAway) return;
  isAway = away;
  const hub = getHub();
  if (hub.state !== HubConnectionState.Connected) return;
  void ignoreFailure(hub.invoke('SetAway', away), 'the next change is sent again');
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
export function installAwayTracker(): () => void {
  if (isInstalled) return () => undefined;
  isInstalled = true;
  const listening = new AbortController();
  const { signal } = listening;
  for (const input of INPUTS) window.addEventListener(input, markActive, { passive: true, signal });
  window.addEventListener('focus', markActive, { signal });
  window.addEventListener('blur', markAway, { signal });
  document.addEventListener('visibilitychange', lookAtPage, { signal });
  idleTimer = setTimeout(setAway, AWAY_AFTER_MS, true);
  return () => {
    isInstalled = false;
    listening.abort();
    clearTimeout(idleTimer);
  };
}
