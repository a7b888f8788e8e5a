import { createListeners } from '../listeners.ts';
import type { SettingsRecord } from './settingsRecord.ts';

/** How long the window must be in the background before endless animations pause. */
const BACKGROUND_PAUSE_MS = 10_000;

const systemAsksForLess = globalThis.matchMedia?.('(prefers-reduced-motion: reduce)');
const subscribers = createListeners();

let preference: SettingsRecord['motion'] = 'system';
let reduced = false;
let pausedAnimations: Animation[] | null = null;

function update() {
  const now = preference === 'reduce' || (preference === 'system' && Boolean(systemAsksForLess?.matches));
  if (now === reduced) return;
  reduced = now;
  if (reduced) document.documentElement.dataset.motion = 'reduce';
  else delete document.documentElement.dataset.motion;
  subscribers.emit();
}

update();
systemAsksForLess?.addEventListener('change', update);

export function setMotionPreference(motion: SettingsRecord['motion']): void {
  preference = motion;
  update();
}

/** True if the user or the system has chosen to reduce animations. */
export const isReducedMotion = (): boolean => reduced;

/** True if endless animations are paused because the window has been in the background for a while. */
export const isBackgroundPaused = (): boolean => pausedAnimations !== null;

/** Calls back after every change of `isReducedMotion` or `isBackgroundPaused`. Returns a function that unsubscribes. */
export const subscribeMotion = subscribers.add;

function pause() {
  if (pausedAnimations) return;
  pausedAnimations = document
    .getAnimations()
    .filter(
      animation =>
        animation.playState === 'running' && animation.effect?.getComputedTiming().iterations === Infinity,
    );
  for (const animation of pausedAnimations) animation.pause();
  subscribers.emit();
}

function resume() {
  if (!pausedAnimations) return;
  for (const animation of pausedAnimations) {
    try {
      animation.play();
    } catch {
      // The element was removed, or is no longer animated.
    }
  }
  pausedAnimations = null;
  subscribers.emit();
}

/** Pauses the page's endless animations while the window is in the background. Called once, on startup. */
export function installBackgroundPause(): void {
  let timer: number | undefined;
  window.addEventListener('blur', () => {
    window.clearTimeout(timer);
    timer = window.setTimeout(pause, BACKGROUND_PAUSE_MS);
  });
  window.addEventListener('focus', () => {
    window.clearTimeout(timer);
    resume();
  });
}
