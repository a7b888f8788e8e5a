// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { createFrameLoop, createPace } from './frameLoop.ts';

beforeEach(() => {
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
});

test('keeps the interval between frames, and does not jump ahead after a pause', () => {
  const steps: number[] = [];
  const loop = createFrameLoop({
    intervalMs: () => 1000 / 24,
    maxStepSeconds: 0.08,
    draw: step => steps.push(step),
  });
  vi.advanceTimersByTime(1000);
  expect(steps.length).toBeGreaterThan(18);
  expect(steps.length).toBeLessThan(25);
  expect(steps.reduce((sum, step) => sum + step, 0)).toBeCloseTo(1, 0);

  loop.setPaused(true);
  const { length } = steps;
  expect(vi.getTimerCount()).toBe(0);
  vi.advanceTimersByTime(60_000);
  loop.setPaused(false);
  vi.advanceTimersByTime(100);
  expect(steps.length).toBeGreaterThan(length);
  // The loop restarts its clock when it resumes. The limit is below `maxStepSeconds`, so a pause
  // that was merely capped to 0.08 would fail here.
  expect(Math.max(...steps.slice(length))).toBeLessThan(0.06);
  loop.dispose();
  expect(vi.getTimerCount()).toBe(0);
});

test('slows down on a machine that keeps falling behind, but not on one that is late once or twice', () => {
  const pace = createPace();
  // The calls share one pace, so each line continues from the state left by the previous one.
  const after = (...gaps: number[]) => gaps.map(gap => pace(gap, 40)).at(-1);
  expect(after(40, 300, 300, 40)).toBe(40);
  // Each gap is over 40 + 40, so the third one doubles 150 to 300 and starts 40 slower frames, of
  // which this is the first.
  expect(after(150, 150, 150)).toBe(300);
  expect(after(...Array<number>(39).fill(300))).toBe(300);
  expect(after(300)).toBe(40);
});
