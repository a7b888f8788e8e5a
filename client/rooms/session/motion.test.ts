/*
 * Feeds hand-built sample buffers to the motion functions and checks what they store, interpolate
 * and assume about gaps. The helpers make a person walk along x at 1 metre per second, so x is the
 * time in seconds and expected positions can be read off the times.
 */
import { expect, test } from 'vitest';
import {
  addReport,
  lerpAngle,
  type MotionSample,
  motionSpeed,
  pushMotionSample,
  sampleMotion,
} from './motion.ts';

const at = (t: number, x: number, seat: number | null = null): MotionSample => ({
  t,
  x,
  z: 0,
  heading: 0,
  seat,
});

const samples = (...times: number[]) => {
  const buffer: MotionSample[] = [];
  for (const t of times) pushMotionSample(buffer, at(t, t / 1000));
  return buffer;
};

test('samples stay in order, and cover the last 1.5 seconds plus one older sample', () => {
  // A time that isn't newer than the last one becomes the last one plus 1 ms: the second 100
  // becomes 101, then 50 becomes 102.
  expect(samples(100, 100, 50).map(({ t }) => t)).toEqual([100, 101, 102]);
  // The window starts at 2000 - 1500 = 500. 0 goes because 400 is also before 500, but 400 stays
  // to interpolate towards 1000.
  expect(samples(0, 400, 1000, 2000).map(({ t }) => t)).toEqual([400, 1000, 2000]);
  expect(samples(0, 9000).map(({ t }) => t)).toEqual([0, 9000]);
});

test('interpolates between samples, and clamps outside them', () => {
  const buffer = samples(1000, 1100, 1300);
  for (const [time, x] of [
    [0, 1],
    [1050, 1.05],
    [1200, 1.2],
    [5000, 1.3],
  ] as const)
    expect(sampleMotion(buffer, time)?.x).toBeCloseTo(x);
  expect(sampleMotion([], 0)).toBeUndefined();
});

test('a heading turns in the shorter direction', () => {
  // The headings lie on either side of the half turn, so halfway is about π. A plain average would
  // give 0.
  expect(Math.abs(lerpAngle(3.1, -3.1, 0.5))).toBeCloseTo(Math.PI);
});

test('the walking speed is 0 from the newest sample on', () => {
  const buffer = samples(1000, 1100, 1300);
  for (const time of [500, 1050, 1299]) expect(motionSpeed(buffer, time)).toBeCloseTo(1);
  for (const time of [1300, 2000]) expect(motionSpeed(buffer, time)).toBe(0);
  expect(motionSpeed(samples(1000), 1000)).toBe(0);
});

test('a gap between reports means that the person stood still until just before the next one, unless their computer is slow', () => {
  const walk = (...times: number[]) => {
    const buffer: MotionSample[] = [];
    const known = times.map(t => addReport(buffer, at(t, t / 1000)));
    return { known: known.at(-1), before: buffer.at(-2) };
  };
  expect(walk(1000, 1100, 1230)).toMatchObject({ known: 1100, before: { t: 1100 } });
  // The gap of 600 ms is at least twice the previous 100 ms, so it counts as standing still: the
  // last position is repeated at 1700 - 100 = 1600.
  expect(walk(1000, 1100, 1700)).toMatchObject({ known: 1600, before: { t: 1600, x: 1.1 } });
  // 190 ms is less than twice 100, and 270 ms less than twice 190, so both gaps count as slowness
  // and nothing is inserted.
  expect(walk(1000, 1100, 1290, 1560)).toMatchObject({ known: 1290, before: { t: 1290 } });
});

test('a person jumps to a seat instead of gliding there', () => {
  const buffer = [at(1000, 1), at(1100, 3, 7)];
  expect(sampleMotion(buffer, 1099)).toMatchObject({ x: 1, seat: null });
  expect(sampleMotion(buffer, 1100)).toMatchObject({ x: 3, seat: 7 });
});
