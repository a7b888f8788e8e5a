type Fling = {
  /** How far the sheet was pulled down, in pixels. */
  readonly pulled: number;
  /** Final speed in pixels per millisecond. Negative is up. */
  readonly speed: number;
  readonly height: number;
};

const FLICK_SPEED = 0.5;
const MIN_PULL_PX = 8;

/** True if a released sheet should close, false if it should move back. */
export function shouldCloseSheet({ pulled, speed, height }: Fling): boolean {
  if (pulled < MIN_PULL_PX) return false;
  return Math.abs(speed) > FLICK_SPEED ? speed > 0 : pulled > height / 2;
}
