import type { RoomAvatar } from '#contract/loungeHub.ts';
import { getShortestTurn } from '#rules/rooms/floor.ts';

/** A person's position at the time `t` of the page's monotonic clock. */
export type MotionSample = Pick<RoomAvatar, 'x' | 'z' | 'heading' | 'seat'> & { readonly t: number };

type Position = Omit<MotionSample, 't'>;

/** How long the samples of a moving person are stored. */
export const MOTION_WINDOW_MS = 1_500;

/** Adds a sample in order, and deletes samples that are too old. */
export function pushMotionSample(buffer: MotionSample[], sample: MotionSample): void {
  const newest = buffer.at(-1);
  buffer.push(newest && newest.t >= sample.t ? { ...sample, t: newest.t + 1 } : sample);
  const windowStart = (buffer.at(-1)?.t ?? 0) - MOTION_WINDOW_MS;
  while (buffer.length > 2 && buffer[1] && buffer[1].t < windowStart) buffer.shift();
}

/** The usual time between two reports of a moving person's position. */
const REPORT_MS = 100;
const SILENCE_MS = 150;
/**
 * On a slow computer, all reports take longer. A gap counts as slowness if it is less than this many times as
 * long as the previous gap.
 */
const SLOW = 2;

export const isSamePosition = (a: Position, b: Position) =>
  a.x === b.x && a.z === b.z && a.heading === b.heading && a.seat === b.seat;

/**
 * Adds a position that a person has reported. After a gap, they are assumed to have stood still until just before this
 * report. Returns the time up to which their position was known when the report arrived.
 */
export function addReport(buffer: MotionSample[], report: MotionSample): number {
  const last = buffer.at(-1);
  const before = buffer.at(-2);
  const gap = last ? report.t - last.t : 0;
  const isSlow = last && before && !isSamePosition(before, last) && gap < SLOW * (last.t - before.t);
  if (last && gap > SILENCE_MS && !isSlow) pushMotionSample(buffer, { ...last, t: report.t - REPORT_MS });
  const knownUntil = buffer.at(-1)?.t ?? report.t - REPORT_MS;
  pushMotionSample(buffer, report);
  return knownUntil;
}

/** Interpolates between two headings, along the shorter turn. */
export const lerpAngle = (a: number, b: number, fraction: number): number =>
  a + getShortestTurn(b - a) * fraction;

/**
 * Returns the samples before and after a time. If the time is outside all samples, returns the two nearest ones. Undefined
 * if there are fewer than two.
 */
function findSamplesAround(
  buffer: readonly MotionSample[],
  time: number,
): [MotionSample, MotionSample] | undefined {
  for (let index = buffer.length - 1; index > 0; index -= 1) {
    const earlier = buffer[index - 1];
    const later = buffer[index];
    if (earlier && later && (time >= earlier.t || index === 1)) return [earlier, later];
  }
  return undefined;
}

/** Returns the position of a person at a time; undefined if there are no samples. */
export function sampleMotion(buffer: readonly MotionSample[], time: number): Position | undefined {
  const oldest = buffer[0];
  const newest = buffer.at(-1);
  if (!oldest || !newest || time <= oldest.t) return oldest;
  const pair = findSamplesAround(buffer, time);
  if (!pair || time >= newest.t) return newest;
  const [earlier, later] = pair;
  if (earlier.seat !== later.seat) return earlier;
  const fraction = (time - earlier.t) / Math.max(1, later.t - earlier.t);
  return {
    x: earlier.x + (later.x - earlier.x) * fraction,
    z: earlier.z + (later.z - earlier.z) * fraction,
    heading: lerpAngle(earlier.heading, later.heading, fraction),
    seat: earlier.seat,
  };
}

/**
 * Returns the speed at a time, in metres per second. Returns 0 after the newest sample, because
 * later movements are unknown.
 */
export function motionSpeed(buffer: readonly MotionSample[], time: number): number {
  const newest = buffer.at(-1);
  const pair = findSamplesAround(buffer, time);
  if (!pair || !newest || time >= newest.t) return 0;
  const [earlier, later] = pair;
  const seconds = Math.max(0.001, (later.t - earlier.t) / 1000);
  return Math.hypot(later.x - earlier.x, later.z - earlier.z) / seconds;
}
