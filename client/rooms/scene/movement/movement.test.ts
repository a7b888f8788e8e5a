/*
 * Checks walking, seat choice and sight lines with plain floor coordinates, without drawing
 * anything. `box` turns three.js meshes into obstacles, and `walk` feeds them to `takeStep` frame
 * by frame, so the results cover the obstacle code and the step code together. The expected
 * stopping points are box edges minus 0.25 metres, the gap that walkers keep. The seat tests use
 * the real seatings, so moving seats there can change the expected numbers.
 */
import { BoxGeometry, Group, Mesh } from 'three';
import { expect, test } from 'vitest';
import { WALKING_PACE } from '#characters/body/motion/walking.ts';
import { ROOM_LAYOUTS } from '#rules/rooms/themes.ts';
import { getSeating } from '../surroundings/seating.ts';
import { createSeatObstacle, type Obstacle, toObstacle } from './obstacles.ts';
import { findNearestFreeSeat, findStandUpSpot } from './seatChoice.ts';
import { getWalkHeading, takeStep } from './walking.ts';
import { isWallBetween } from './wallBetween.ts';

/**
 * Half sizes, measured from the middle of the room: x and z may run from -9 to 9.
 */
const bounds = { x: 9, z: 9 };

function box(size: [number, number, number], at: [number, number, number], turn = 0): Obstacle[] {
  const mesh = new Mesh(new BoxGeometry(...size));
  mesh.position.set(...at);
  mesh.rotation.y = turn;
  // A box that blocks nobody gives null, which becomes an empty list here, so that callers can
  // spread or count the result.
  return [toObstacle(mesh) ?? []].flat();
}

/** Returns where a person ends up after walking in one direction for some seconds, at 30 frames per second. */
function walk(obstacles: readonly Obstacle[], from: { x: number; z: number }, heading: number, seconds = 4) {
  const walker = { ...from, heading };
  let way = 0;
  for (let frame = 0; frame < 30 * seconds; frame += 1)
    way += takeStep(walker, WALKING_PACE / 30, { obstacles, bounds });
  return { ...walker, way };
}

// Heading 0 points along +z and π / 2 along +x. In the fifth row the camera looks along π and the
// two keys turn that by -π / 4, which gives 3π / 4. Opposite keys cancel out to null.
test.each([
  [['KeyW'], 0, 0],
  [['KeyS'], 0, Math.PI],
  [['KeyD'], 0, -Math.PI / 2],
  [['ArrowLeft', 'KeyA'], 0, Math.PI / 2],
  [['KeyW', 'ArrowRight'], Math.PI, (3 * Math.PI) / 4],
  [['KeyW', 'KeyS'], 1, null],
])('the keys %j, with the camera heading %f, make people walk in direction %f', (keys, camera, wanted) => {
  const heading = getWalkHeading(new Set(keys), camera);
  // Comparing the cosine of the difference accepts headings that are a full turn apart. The 9
  // stands in for a missing heading and is far enough from the wanted directions to fail.
  if (wanted === null) expect(heading).toBeNull();
  else expect(Math.cos((heading ?? 9) - wanted)).toBeCloseTo(1);
});

test('people walk at 3 metres per second in any direction, up to the bounds', () => {
  expect(walk([], { x: 0, z: 0 }, Math.PI / 4, 1).way).toBeCloseTo(3);
  // Four seconds would cover 12 metres, so the person is stopped by the bound at 9.
  expect(walk([], { x: 0, z: 0 }, Math.PI / 2)).toMatchObject({ x: 9, heading: Math.PI / 2 });
});

test('a wall stops people, but lets them slide along it when they approach at an angle', () => {
  const wall = box([10, 3, 0.4], [0, 1.5, 5]);
  // The near face of the wall is at 5 - 0.2 = 4.8, and the person stops 0.25 before it.
  expect(walk(wall, { x: 0, z: 0 }, 0).z).toBeCloseTo(4.55);
  const slid = walk(wall, { x: 0, z: 4 }, Math.PI / 4, 1);
  expect(slid.z).toBeCloseTo(4.55);
  // Sideways movement should be almost unhindered: 3 metres at 45 degrees give about 2.12 along x.
  expect(slid.x).toBeGreaterThan(1.8);
});

test('people in a corner between two obstacles stay out of both', () => {
  // The free corner lies at x = 1.5 and z = 2.5, the near faces of the two boxes. Leaving one box
  // can push a person into the other, which is why `keepOut` repeats its corrections.
  const corner = [...box([4, 1, 1], [0, 0.5, 3]), ...box([1, 1, 4], [2, 0.5, 1])];
  const { x, z } = walk(corner, { x: 0, z: 0 }, Math.PI / 4);
  expect(x).toBeCloseTo(1.25);
  expect(z).toBeCloseTo(2.25);
});

test('a rotated box blocks exactly what it covers, even in a moved group', () => {
  // The quarter turn makes the 2 × 6 box cover x from -3 to 3 and z from 3 to 5. Without the
  // group's rotation, it would end at x = 1 and miss the person at 2.5.
  const group = new Group();
  group.position.set(0, 0, 4);
  group.rotation.y = Math.PI / 2;
  const mesh = new Mesh(new BoxGeometry(2, 1, 6));
  group.add(mesh);
  const obstacle = toObstacle(mesh);
  const { z } = walk(obstacle ? [obstacle] : [], { x: 2.5, z: 0 }, 0);
  expect(z).toBeCloseTo(2.75);
});

test('people step over rugs, walk under beams, and slide around chairs', () => {
  // The three boxes test the height limits: a top at 0.1 is stepped over, a bottom at 2.0 is above
  // head height, and a top at 0.3 is just too high to step over.
  expect(box([2, 0.1, 2], [0, 0.05, 3])).toEqual([]);
  expect(box([2, 0.4, 2], [0, 2.2, 3])).toEqual([]);
  expect(box([2, 0.3, 2], [0, 0.15, 3])).toHaveLength(1);
  // The seat is slightly off the path on purpose. If it were exactly ahead, `pushOut` would push
  // straight back and the person would never get around it.
  const past = walk([createSeatObstacle([0.1, 3])], { x: 0, z: 0 }, 0);
  expect(past.z).toBeGreaterThan(8);
});

test('a person inside a new piece of furniture is moved out of it', () => {
  // The left face at -1.5 is the nearest way out, so the person ends at -1.5 - 0.25.
  const { x } = walk(box([3, 2, 3], [0, 1, 0]), { x: -1, z: 0 }, 0, 0.1);
  expect(x).toBeCloseTo(-1.75);
});

const ring = getSeating(undefined);
test('people sit down on the nearest free seat within reach', () => {
  const from = { x: 0, z: -4 };
  expect(findNearestFreeSeat(ring, from, new Set())).toBe(3);
  // No other seat is within 2.2 metres of this point, so taking seat 3 leaves nothing.
  expect(findNearestFreeSeat(ring, from, new Set([3]))).toBeNull();
  expect(findNearestFreeSeat(ring, { x: 0.5, z: -7.5 }, new Set([14]))).toBe(13);
  expect(findNearestFreeSeat(ring, { x: 0, z: 0 }, new Set())).toBeNull();
});

test('people stand up at a free point, away from furniture and other people', () => {
  const room = { seating: getSeating(ROOM_LAYOUTS.NightLounge), obstacles: [] as Obstacle[] };
  const free = findStandUpSpot(room, 21, []);
  expect(free?.z).toBeCloseTo(-8.15);
  // Someone on the first spot is closer than the required 0.55 metres, so the search goes on to
  // another one.
  const other = findStandUpSpot(room, 21, [free ?? { x: 0, z: 0 }]);
  expect(Math.hypot((other?.x ?? 0) + 0.95, (other?.z ?? 0) + 7)).toBeGreaterThan(1);
  expect(other).not.toEqual(free);
  // The box covers 10 metres in each direction and blocks every spot. The ring seating below still
  // returns one, because a seating with `isAlwaysClear` skips the obstacle check.
  expect(findStandUpSpot({ ...room, obstacles: box([20, 2, 20], [0, 1, 0]) }, 21, [])).toBeUndefined();
  expect(findStandUpSpot({ seating: ring, obstacles: box([20, 2, 20], [0, 1, 0]) }, 3, [])?.z).toBeCloseTo(
    -4.15,
  );
});

test('a den wall hides what is behind it, but a doorway does not', () => {
  const wall = { x1: -2, z1: 0, x2: 2, z2: 0 };
  const [from, to] = [
    { x: 0, z: -1 },
    { x: 0.5, z: 1 },
  ];
  // The line crosses z = 0 at x = 0.25, within the wall. Towards (5, 1) it crosses at x = 2.5,
  // past the wall's end, and towards (5, -1) it stays on one side.
  expect(isWallBetween([wall], from, to)).toBe(true);
  expect(isWallBetween([{ ...wall, door: true }], from, to)).toBe(false);
  expect(isWallBetween([wall], from, { x: 5, z: 1 })).toBe(false);
  expect(isWallBetween([wall], from, { x: 5, z: -1 })).toBe(false);
  expect(isWallBetween(undefined, from, to)).toBe(false);
});
