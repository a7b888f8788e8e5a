import { once } from '#core/async.ts';
import { subscribeWake } from '#core/hub/chatHub.ts';
import { listeners } from '#core/listeners.ts';

/** The elements that play other people's sound. Until the page was touched, a browser may refuse to. */
const elements = new Set<HTMLMediaElement>();
const changes = listeners<[blocked: boolean]>();
let isBlocked = false;

/** Whether other people are silent until the user touches the page. */
export const isAutoplayBlocked = (): boolean => isBlocked;

/** Hears every change of it. Gives the function that ends it. */
export const onAutoplayBlocked = changes.add;

function setBlocked(blocked: boolean) {
  if (blocked === isBlocked) return;
  isBlocked = blocked;
  changes.call(blocked);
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

/** Tries again to play whatever the browser has refused. */
export function retryBlockedAudio(): void {
  for (const element of elements) void tryToPlay(element);
}

/** Any touch of the page lifts the browser's refusal. These listeners stay as long as the page. */
const unlockWithTouch = once(() => {
  const retry = () => {
    if (isBlocked) retryBlockedAudio();
  };
  for (const event of ['pointerdown', 'keydown', 'touchend']) {
    window.addEventListener(event, retry, { capture: true, passive: true });
  }
  // Audio that the system has paused, such as for a phone call, does not start again by itself.
  subscribeWake(retryBlockedAudio);
});

/** Plays the element's stream from now on, as soon as the browser lets it. */
export function playRemoteAudio(element: HTMLMediaElement): void {
  unlockWithTouch();
  elements.add(element);
  void tryToPlay(element);
}

/** Ends an element that plays a stream. */
export function releaseRemoteAudio(element: HTMLMediaElement): void {
  elements.delete(element);
  element.srcObject = null;
  clearWhenAllPlay();
}
