import { combineStops } from '#core/listeners.ts';
import { isBackgroundPaused, subscribeMotion } from '#core/settings/motion.ts';

type FrameLoopOptions = {
  /** Returns the minimum time between two frames. 0 draws on every refresh of the display. */
  readonly intervalMs: () => number;
  /** Maximum value of `step`, so that people don't jump ahead after a pause. */
  readonly maxStepSeconds: number;
  /**
   * Called with the seconds since the last frame, and the time of this frame in milliseconds, which advances evenly
   * even if the call is late.
   */
  readonly draw: (step: number, now: number) => void;
  /**
   * Set this for the scene that the user is looking at. It keeps running while another window is in front, and never slows
   * down for the rest of the page.
   */
  readonly isMain?: boolean;
  /** Called immediately and after every change. `isRunning` is true if frames are being drawn. */
  readonly onChange?: (isRunning: boolean) => void;
};

/** Interval for people who prefer reduced motion. It is short enough to show a model soon after it has loaded. */
export const STILL_INTERVAL_MS = 250;

/** A frame may be this much too early, because displays don't refresh at exact intervals. */
const TOLERANCE_MS = 4;
/** The timer ends this long before the next frame is due, in time for the display's next refresh. */
const AHEAD_MS = 8;

/** Only machines without a graphics card are this late, this many times in a row. */
const LATE_MS = 40;
const MAX_LATE = 3;
/** Number of frames after slowing down until the usual interval is tried again. */
const SPARED_FRAMES = 40;
const MAX_INTERVAL_MS = 1_000;

/**
 * Returns a function that calculates the time until the next frame from how long the last one took. On a machine that can't
 * keep up, scenes with an interval leave half of the time to the rest of the page.
 */
export function createPace(): (gap: number, usual: number) => number {
  let late = 0;
  let spared = 0;
  let sparing = 0;
  return (gap, usual) => {
    if (spared > 0) spared -= 1;
    else late = usual > 0 && gap > usual + LATE_MS ? late + 1 : 0;
    if (late === MAX_LATE) {
      late = 0;
      spared = SPARED_FRAMES;
      sparing = Math.min(2 * gap, MAX_INTERVAL_MS);
    }
    return spared > 0 ? Math.max(usual, sparing) : usual;
  };
}

/**
 * Draws frames at an interval, and lets the page sleep in between. Stops while the page is hidden or in the background, or
 * while the loop is paused.
 */
export function createFrameLoop(options: FrameLoopOptions) {
  const { intervalMs, maxStepSeconds, draw, isMain = false, onChange } = options;
  let isPaused = false;
  let isRunning: boolean | null = null;
  let drawnAt = 0;
  let frame = 0;
  let timer: ReturnType<typeof setTimeout> | undefined;
  const pace = isMain ? (_gap: number, usual: number) => usual : createPace();
  let interval = 0;

  const requestFrame = () => {
    frame = requestAnimationFrame(onFrame);
  };
  function onFrame(now: number): void {
    if (now - drawnAt < interval - TOLERANCE_MS) {
      requestFrame();
      return;
    }
    // The time of a frame can be earlier than the start of the loop.
    const gap = Math.max(now - drawnAt, 0);
    drawnAt = now;
    interval = pace(gap, intervalMs());
    if (interval > 2 * AHEAD_MS) timer = setTimeout(requestFrame, interval - AHEAD_MS);
    else requestFrame();
    draw(Math.min(gap / 1000, maxStepSeconds), now);
  }
  function stop(): void {
    cancelAnimationFrame(frame);
    clearTimeout(timer);
  }
  function check(): void {
    const mayRun = !isPaused && !document.hidden && (isMain || !isBackgroundPaused());
    if (mayRun === isRunning) return;
    isRunning = mayRun;
    if (isRunning) {
      drawnAt = performance.now();
      requestFrame();
    } else stop();
    onChange?.(isRunning);
  }
  document.addEventListener('visibilitychange', check);
  const forget = combineStops([
    () => document.removeEventListener('visibilitychange', check),
    subscribeMotion(check),
    stop,
  ]);
  check();
  return {
    setPaused(paused: boolean): void {
      isPaused = paused;
      check();
    },
    isRunning: () => isRunning === true,
    dispose: forget,
  };
}
