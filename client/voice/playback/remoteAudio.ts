import { once } from '#core/async.ts';
import { subscribeWake } from '#core/hub/chatHub.ts';
import { createListeners } from '#core/listeners.ts';

/**
 * The elements that play other people's sound. Browsers may refuse to play them until the user
 * presses something on the page.
 */
const elements = new Set<HTMLMediaElement>();
const changes = createListeners<[blocked: boolean]>();
let isBlocked = false;

/** True if other people are silent until the user presses something on the page. */
export const isAutoplayBlocked = (): boolean => isBlocked;

/** Calls back whenever `isAutoplayBlocked` changes. Returns a function that unsubscribes. */
export const onAutoplayBlocked = changes.add;

function setBlocked(blocked: boolean) {
  if (blocked === isBlocked) return;
  isBlocked = blocked;
  changes.emit(blocked);
}

const isWaiting = (element: HTMLMediaElement) => element.srcObject !== null && element.paused;

function clearWhenAllPlay() {
  if (![...elements].some(isWaiting)) setBlocked(false);
}

async function tryToPlay(element: HTMLMediaElement) {
  if (!isWaiting(element)) return;
  try {
    await element.play();
    clearWhenAllPlay();
  } catch (error) {
    const isRefused = error instanceof Error && error.name === 'NotAllowedError';
    if (isRefused && elements.has(element)) setBlocked(true);
  }
}

/** Tries again to play everything that the browser has refused. */
export function retryBlockedAudio(): void {
  for (const element of elements) void tryToPlay(element);
}

/** Plays blocked sound after any press on the page, because browsers allow it then. The listeners are never removed. */
const unlockWithTouch = once(() => {
  const retry = () => {
    if (isBlocked) retryBlockedAudio();
  };
  for (const event of ['pointerdown', 'keydown', 'touchend']) {
    window.addEventListener(event, retry, { capture: true, passive: true });
  }
  // Audio that the system has paused, for example during a phone call, doesn't resume by itself.
  subscribeWake(retryBlockedAudio);
});

/** Plays the element's stream as soon as the browser allows it. */
export function playRemoteAudio(element: HTMLMediaElement): void {
  unlockWithTouch();
  elements.add(element);
  void tryToPlay(element);
}

export function releaseRemoteAudio(element: HTMLMediaElement): void {
  elements.delete(element);
  element.srcObject = null;
  clearWhenAllPlay();
}
