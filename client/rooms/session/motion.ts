/** Where somebody was at a moment of the page's monotonic clock. */
export type MotionSample = {
  readonly t: number;
  readonly x: number;
  readonly z: number;
  readonly heading: number;
};

type Spot = Omit<MotionSample, 't'>;

/** How far back the samples of a moving person reach. */
export const MOTION_WINDOW_MS = 1_500;

/** Adds a sample, in order, and drops what lies behind the window. */
export function pushMotionSample(buffer: MotionSample[], sample: MotionSample): void {
  const newest = buffer.at(-1);
  buffer.push(newest && newest.t >= sample.t ? { ...sample, t: newest.t + 1 } : sample);
  const windowStart = (buffer.at(-1)?.t ?? 0) - MOTION_WINDOW_MS;
  while (buffer.length > 2 && buffer[1] && buffer[1].t < windowStart) buffer.shift();
}

/** Between two headings, along the shorter turn. */
export const lerpAngle = (a: number, b: number, fraction: number): number =>
  a + Math.atan2(Math.sin(b - a), Math.cos(b - a)) * fraction;

/** The newest two samples around a time: the first two when it lies before them all. None with fewer than two. */
function stretchAt(buffer: readonly MotionSample[], time: number): [MotionSample, MotionSample] | undefined {
  for (let index = buffer.length - 1; index > 0; index -= 1) {
    const earlier = buffer[index - 1];
    const later = buffer[index];
    if (earlier && later && (time >= earlier.t || index === 1)) return [earlier, later];
  }
  return undefined;
}

/** Where somebody was at that time; nothing when no sample is known. */
export function sampleMotion(buffer: readonly MotionSample[], time: number): Spot | undefined {
  const oldest = buffer[0];
  const newest = buffer.at(-1);
  if (!oldest || !newest || time <= oldest.t) return oldest;
  const stretch = stretchAt(buffer, time);
  if (!stretch || time >= newest.t) return newest;
  const [earlier, later] = stretch;
  const fraction = (time - earlier.t) / Math.max(1, later.t - earlier.t);
  return {
    x: earlier.x + (later.x - earlier.x) * fraction,
    z: earlier.z + (later.z - earlier.z) * fraction,
    heading: lerpAngle(earlier.heading, later.heading, fraction),
  };
}

/** Metres a second at that time. From the newest sample on nothing more is known: they stand. */
export function motionSpeed(buffer: readonly MotionSample[], time: number): number {
  const newest = buffer.at(-1);
  const stretch = stretchAt(buffer, time);
  if (!stretch || !newest || time >= newest.t) return 0;
  const [earlier, later] = stretch;
  const seconds = Math.max(0.001, (later.t - earlier.t) / 1000);
  return Math.hypot(later.x - earlier.x, later.z - earlier.z) / seconds;
}
