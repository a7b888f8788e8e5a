import { together } from '#core/listeners.ts';
import { isBackgroundPaused, subscribeMotion } from '#core/settings/motion.ts';

type FrameLoopOptions = {
  /** The least time between two frames; 0 is every refresh of the display. */
  readonly intervalMs: () => number;
  /** However long nothing was drawn, people move on by no more than this. */
  readonly maxStepSeconds: number;
  /** Gets the seconds since the last frame, and the frame's own time: it comes evenly, however late the call. */
  readonly draw: (step: number, now: number) => void;
  /** It is what the user looks at: it goes on while another window is in front, and takes all the time that it needs. */
  readonly isMain?: boolean;
  /** Hears at once, and on every change, whether frames are drawn. */
  readonly onChange?: (isRunning: boolean) => void;
};

/** For people who want no motion: often enough to show a model soon after it has arrived. */
export const STILL_INTERVAL_MS = 250;

/** Displays are not exact: a frame may come this much too early. */
const TOLERANCE_MS = 4;
/** The wait ends this long before a frame is due, in time for the display's next refresh. */
const AHEAD_MS = 8;

/** A frame is late by more than this, and so many in a row, only where there is no graphics card to draw them. */
const LATE_MS = 40;
const MOST_LATE = 3;
/** For so many frames such a machine is then spared, before it is tried again. */
const SPARED_FRAMES = 40;
const LONGEST_MS = 1_000;

/**
 * Gives the time until the next frame, from how long the last one took to come. Scenes that have an interval stand beside
 * something that matters more: where drawing would keep the machine busy, they leave it half of the time.
 */
export function createPace(): (gap: number, usual: number) => number {
  let late = 0;
  let spared = 0;
  let sparing = 0;
  return (gap, usual) => {
    if (spared > 0) spared -= 1;
    else late = usual > 0 && gap > usual + LATE_MS ? late + 1 : 0;
    if (late === MOST_LATE) {
      late = 0;
      spared = SPARED_FRAMES;
      sparing = Math.min(2 * gap, LONGEST_MS);
    }
    return spared > 0 ? Math.max(usual, sparing) : usual;
  };
}

/**
 * Draws again and again, and wakes the page for nothing else: not between two frames, and not at all while the page is
 * hidden, left alone, or the loop paused.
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

  const ask = () => {
    frame = requestAnimationFrame(onFrame);
  };
  function onFrame(now: number): void {
    if (now - drawnAt < interval - TOLERANCE_MS) {
      ask();
      return;
    }
    // A frame's time can lie before the moment the loop began.
    const gap = Math.max(now - drawnAt, 0);
    drawnAt = now;
    interval = pace(gap, intervalMs());
    if (interval > 2 * AHEAD_MS) timer = setTimeout(ask, interval - AHEAD_MS);
    else ask();
    draw(Math.min(gap / 1000, maxStepSeconds), now);
  }
  function rest(): void {
    cancelAnimationFrame(frame);
    clearTimeout(timer);
  }
  function check(): void {
    const mayRun = !isPaused && !document.hidden && (isMain || !isBackgroundPaused());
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
