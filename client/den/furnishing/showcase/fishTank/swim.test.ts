/*
 * Checks `swim` by stepping simulated time: feeding has to change height and tail speed smoothly,
 * and a position may not depend on when somebody started watching.
 */
import { Object3D } from 'three';
import { expect, test } from 'vitest';
import { seededLcg } from '#rooms/themes/kit/seededLcg.ts';
import { createSwimmer, swim } from './swim.ts';

const HOUR = 3600;

test('fed fish rise and beat their tails faster, however long they have been swimming, and calm down afterwards', () => {
  const fish = createSwimmer(seededLcg(31), 0.13);
  const [body, tail] = [new Object3D(), new Object3D()];
  const swimUntil = (until: number, from: number, isFed: boolean) => {
    let sharpest = 0;
    for (let seconds = from; seconds < until; seconds += 0.05) {
      const before = tail.rotation.y;
      swim(fish, 0, { seconds, step: 0.05, isFed }, body, tail);
      // Records the largest turn of the tail within one step, which would expose a sudden jump.
      sharpest = Math.max(sharpest, Math.abs(tail.rotation.y - before));
    }
    return sharpest;
  };
  // Lets the tail settle first, since its move from the initial rotation of zero would count as a
  // jump.
  swimUntil(HOUR, HOUR - 1, false);
  const usual = swimUntil(HOUR + 5, HOUR, false);
  const depth = body.position.y;

  const hungry = swimUntil(HOUR + 14, HOUR + 5, true);
  expect(body.position.y).toBeGreaterThan(1);
  expect(hungry).toBeGreaterThan(1.5 * usual);
  // Full eagerness doubles the beat, so the expected ratio is about 2.
  expect(hungry).toBeLessThan(2.5 * usual);

  expect(swimUntil(HOUR + 25, HOUR + 14, false)).toBeLessThan(2.5 * usual);
  expect(body.position.y).toBeCloseTo(depth, 1);
});

test('people who joined at different times see a fish in the same position', () => {
  const [early, late] = [HOUR, 2 * HOUR].map(from => {
    const fish = createSwimmer(seededLcg(7), 0.13);
    const body = new Object3D();
    for (const seconds of [from, 3 * HOUR]) swim(fish, 2, { seconds, step: 0.05, isFed: false }, body);
    return body.position.toArray();
  });
  // Only positions are compared, because heading and tail phase build up from step to step.
  expect(early).toEqual(late);
});
