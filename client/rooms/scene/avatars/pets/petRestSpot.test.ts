/*
 * Checks the order in which a pet's resting place is chosen: on the furniture, on the floor beside
 * it, farther out, and finally nowhere. The tests share one owner and surroundings in which
 * everything is free, and each overrides just the conditions that it examines.
 */
import { expect, test } from 'vitest';
import type { PetSurface } from '#rules/rooms/seatLayout.ts';
import { findPetRestSpot } from './petRestSpot.ts';

const owner = { x: 2, z: 1, heading: 0, seat: 0, isLying: false };
/** A sofa with three seats that faces +x. The owner sits at one end. */
const sofa: PetSurface = {
  x: 2,
  z: 1,
  heading: Math.PI / 2,
  width: 2,
  depth: 0.8,
  spots: [
    { seat: 0, x: 2, y: 0.5, z: 1, heading: 1 },
    { seat: 1, x: 2, y: 0.5, z: 0.4, heading: 1 },
    { seat: 2, x: 2, y: 0.5, z: 1.6, heading: 1 },
  ],
};
const around = {
  surface: sofa as PetSurface | undefined,
  petScale: 1.3,
  isTaken: (_seat: number) => false,
  isClear: (_x: number, _y: number, _z: number) => true,
  ground: () => 0,
};

test('a pet rests on a free part of the furniture from which it can get down', () => {
  // The sofa faces +x, so its width runs along z. Seat 1 is nearer to the end at z = 0, and the
  // exit lies 0.48 m past that end: 1 - (2 / 2 + 0.48) = -0.48.
  expect(findPetRestSpot(owner, around)).toMatchObject({
    z: 0.4,
    y: 0.5,
    pose: 'sit',
    exit: { x: expect.closeTo(2), y: 0, z: expect.closeTo(-0.48) },
  });
  const taken = findPetRestSpot({ ...owner, isLying: true }, { ...around, isTaken: seat => seat === 1 });
  expect(taken).toMatchObject({ z: 1.6, pose: 'lie' });
  // The pet can only get down in front of the sofa.
  const behindWall = findPetRestSpot(owner, { ...around, isClear: (x, y) => y > 0 || x > 2.3 });
  // The exits past the ends have x = 2 and are rejected here, which leaves the one in front: 2 +
  // 0.8 / 2 + 0.48 = 2.88.
  expect(behindWall?.exit).toMatchObject({ x: expect.closeTo(2.88), z: expect.closeTo(0.4) });
});

test.each([
  { why: 'it is too large', ...around, surface: { ...sofa, maxPetScale: 1 } },
  { why: 'every place is taken', ...around, isTaken: () => true },
  { why: 'there is no furniture', ...around, surface: undefined },
])('a pet stays on the floor beside its owner when $why', given => {
  const spot = findPetRestSpot(owner, given);
  expect(spot).toMatchObject({ y: 0, heading: owner.heading });
  // Only places on furniture have an exit, because a pet on the floor doesn't need to get down.
  expect(spot).not.toHaveProperty('exit');
  // The nearest floor point is 0.9 / 2 + 0.48 = 0.93 m away without furniture, and 1.48 m away
  // with the sofa.
  expect(Math.hypot((spot?.x ?? 0) - 2, (spot?.z ?? 0) - 1)).toBeGreaterThan(0.8);
});

test('a pet rests farther away when nearby places are full, and nowhere when all are', () => {
  const far = findPetRestSpot(owner, {
    ...around,
    surface: undefined,
    isClear: (x, _y, z) => Math.hypot(x - 2, z - 1) > 1.5,
  });
  // The closest set of points reaches only about 1.08 m. The result comes from the next one, 1.38
  // m across and 0.83 m ahead, which is about 1.61 m away.
  expect(Math.hypot((far?.x ?? 0) - 2, (far?.z ?? 0) - 1)).toBeGreaterThan(1.5);
  expect(findPetRestSpot(owner, { ...around, isClear: () => false })).toBeNull();
});
