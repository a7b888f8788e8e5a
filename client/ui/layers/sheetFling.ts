type Fling = {
  /** How far the sheet was pulled down, in pixels. */
  readonly pulled: number;
  /** How fast it went at the end, in pixels a millisecond; negative is up. */
  readonly speed: number;
  readonly height: number;
};

const FLICK_SPEED = 0.5;
const TREMBLE_PX = 8;

/** Whether a sheet that was let go leaves or comes back. */
export function closesSheet({ pulled, speed, height }: Fling): boolean {
  if (pulled < TREMBLE_PX) return false;
  return Math.abs(speed) > FLICK_SPEED ? speed > 0 : pulled > height / 2;
}
