import { together } from '#core/listeners.ts';
import { isBackgroundPaused, subscribeMotion } from '#core/settings/motion.ts';

interface FrameLoopOptions {
  /** The least time between two frames; 0 is every refresh of the display. */
  readonly intervalMs: () => number;
  /** However long nothing was drawn, people move on by no more than this. */
  readonly maxStepSeconds: number;
  /** Gets the seconds since the last frame. */
  readonly draw: (step: number) => void;
  /** Hears at once, and on every change, whether frames are drawn. */
  readonly onChange?: (isRunning: boolean) => void;
}

/** Clocks are not exact: a frame may come this much too early. */
const TOLERANCE_MS = 1;
/** The wait ends this long before a frame is due, in time for the display's next refresh. */
const AHEAD_MS = 8;

/**
 * Draws again and again, and wakes the page for nothing else: not between two frames, and not at all while the page is
 * hidden, left alone, or the loop paused.
 */
export function createFrameLoop({ intervalMs, maxStepSeconds, draw, onChange }: FrameLoopOptions) {
  let isPaused = false;
  let isRunning: boolean | null = null;
  let drawnAt = 0;
  let frame = 0;
  let timer: ReturnType<typeof setTimeout> | undefined;

  const ask = () => {
    frame = requestAnimationFrame(onFrame);
  };
  function onFrame(now: number): void {
    const interval = intervalMs();
    if (now - drawnAt < interval - TOLERANCE_MS) {
      ask();
      return;
    }
    // A frame's time can lie before the moment the loop began.
    const step = Math.min(Math.max(now - drawnAt, 0) / 1000, maxStepSeconds);
    drawnAt = now;
    if (interval > 2 * AHEAD_MS) timer = setTimeout(ask, interval - AHEAD_MS);
    else ask();
    draw(step);
  }
  function rest(): void {
    cancelAnimationFrame(frame);
    clearTimeout(timer);
  }
  function check(): void {
    const mayRun = !isPaused && !document.hidden && !isBackgroundPaused();
    if (mayRun === isRunning) return;
    isRunning = mayRun;
    if (isRunning) {
      drawnAt = performance.now();
      ask();
    } else rest();
    onChange?.(isRunning);
  }
  document.addEventListener('visibilitychange', check);
  const forget = together([
    () => document.removeEventListener('visibilitychange', check),
    subscribeMotion(check),
    rest,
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
