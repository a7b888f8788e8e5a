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

test('samples stay in order, and reach back 1.5 seconds with one older sample', () => {
  expect(samples(100, 100, 50).map(({ t }) => t)).toEqual([100, 101, 102]);
  expect(samples(0, 400, 1000, 2000).map(({ t }) => t)).toEqual([400, 1000, 2000]);
  expect(samples(0, 9000).map(({ t }) => t)).toEqual([0, 9000]);
});

test('somebody is between two samples, and at the outer ones before and after', () => {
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

test('a heading turns the shorter way', () => {
  expect(Math.abs(lerpAngle(3.1, -3.1, 0.5))).toBeCloseTo(Math.PI);
});

test('walking has a speed, which ends with the newest sample', () => {
  const buffer = samples(1000, 1100, 1300);
  for (const time of [500, 1050, 1299]) expect(motionSpeed(buffer, time)).toBeCloseTo(1);
  for (const time of [1300, 2000]) expect(motionSpeed(buffer, time)).toBe(0);
  expect(motionSpeed(samples(1000), 1000)).toBe(0);
});

test('a body that reported nothing stood still until just before; on a slow computer it was on its way', () => {
  const walk = (...times: number[]) => {
    const buffer: MotionSample[] = [];
    const known = times.map(t => addReport(buffer, at(t, t / 1000)));
    return { known: known.at(-1), before: buffer.at(-2) };
  };
  expect(walk(1000, 1100, 1230)).toMatchObject({ known: 1100, before: { t: 1100 } });
  expect(walk(1000, 1100, 1700)).toMatchObject({ known: 1600, before: { t: 1600, x: 1.1 } });
  expect(walk(1000, 1100, 1290, 1560)).toMatchObject({ known: 1290, before: { t: 1290 } });
});

test('a seat is taken at once, not reached by a glide', () => {
  const buffer = [at(1000, 1), at(1100, 3, 7)];
  expect(sampleMotion(buffer, 1099)).toMatchObject({ x: 1, seat: null });
  expect(sampleMotion(buffer, 1100)).toMatchObject({ x: 3, seat: 7 });
});
