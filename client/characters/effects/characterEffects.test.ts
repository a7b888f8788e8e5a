/*
 * Tests the wrapper that adds auras, trails and pets to a body, with a fake body and a fake pet
 * model. `createSomeone` builds both and returns helpers: `play` runs frames of 0.02 seconds and
 * returns the world position of the pet, or of the body if there is no pet. The tests then look at
 * world matrices, at the opacity of points, or at the steps that the pet model received. Obstacles
 * are shared state, so they are cleared before each test.
 */
import { Group, Points, Quaternion, Vector3 } from 'three';
import { beforeEach, expect, test, vi } from 'vitest';
import { setMotionPreference } from '#core/settings/motion.ts';
import { normalizeAppearance } from '#rules/appearance/normalize.ts';
import type { CharacterPose } from '../body/characterBody.ts';
import type { PetModel, PetStep } from '../body/petModel.ts';
import { serveBlankCanvases } from '../testing/shippedModels.ts';
import { createCharacterEffects } from './characterEffects.ts';
import { setPetObstacles } from './petObstacles.ts';

beforeEach(() => {
  serveBlankCanvases();
  setPetObstacles([]);
});

function createSomeone(
  look: object,
  { realistic = true, stageRadius }: { realistic?: boolean; stageRadius?: number } = {},
) {
  const object = new Group();
  const body = {
    object,
    animate: vi.fn(),
    emote: () => true,
    turnHead: vi.fn(),
    getHeadTop: (into: Vector3) => into.set(0, 1.8, 0),
    backDepth: 0.1,
    setSeat: vi.fn(),
    dispose: vi.fn(),
  };
  const appearance = normalizeAppearance(look);
  const petSteps: PetStep[] = [];
  // Records a copy of each step, so that a later change to the same object can't alter the record.
  const pet: PetModel | null = appearance.pet
    ? { object: new Group(), realistic, update: (_, how) => petSteps.push({ ...how }), dispose: vi.fn() }
    : null;
  const wrapped = createCharacterEffects().wrap({ body, appearance, pet, stageRadius });
  // Reads the world matrix because that is what the effects set directly for a pet.
  const getPosition = () =>
    new Vector3().setFromMatrixPosition(pet?.object.matrixWorld ?? object.matrixWorld);
  const play = (seconds: number, pose: CharacterPose = 'idle') => {
    // Any positive time runs at least one frame, and `play(0.02)` runs exactly one.
    for (let time = 0; time < seconds; time += 0.02) wrapped.animate(pose, 0.02);
    return getPosition();
  };
  return { body, wrapped, pet, petSteps, getPosition, play };
}
const getDistance = (a: Vector3, b: Vector3) => Math.hypot(a.x - b.x, a.z - b.z);
/**
 * Counts the points with an opacity other than 0. The cloud keeps brightness in the fourth
 * component of the colour.
 */
const countLit = (body: { object: Group }) => {
  const cloud = body.object.children.find(child => child instanceof Points);
  const colors = cloud?.geometry.getAttribute('color');
  return colors ? Array.from({ length: colors.count }, (_, at) => colors.getW(at)).filter(Boolean).length : 0;
};

test('returns the same body if it has no effects and no pet', () => {
  const { body, wrapped } = createSomeone({});
  expect(wrapped).toBe(body);
});

test('shows ten stars in a halo, and a trail that fades within a second after a walk', () => {
  const halo = createSomeone({ aura: 8 });
  halo.play(0.1);
  // Of 28 particles, only those whose index is a multiple of 3 are lit: 0 to 27, so ten.
  expect(countLit(halo.body)).toBe(10);
  const trail = createSomeone({ trail: 1 });
  trail.play(1);
  expect(countLit(trail.body)).toBe(0);
  trail.play(2, 'walk');
  expect(countLit(trail.body)).toBeGreaterThan(8);
  expect(countLit(trail.body)).toBeLessThan(14);
  trail.play(1);
  expect(countLit(trail.body)).toBe(0);
});

test.each([true, false])(
  'a pet follows its owner without walking into them (on real legs: %s)',
  realistic => {
    const { body, petSteps, play, getPosition } = createSomeone({ pet: 2 }, { realistic });
    play(0.1);
    const beside = getPosition();
    // The owner is suddenly about 3.6 away. After 0.4 seconds the pet only has to be on its way;
    // after 8 more it must stand still, neither inside its owner nor far off.
    body.object.position.set(3, 0, 2);
    play(0.4, 'walk');
    expect(petSteps.at(-1)?.moving).toBe(true);
    expect(getDistance(getPosition(), beside)).toBeGreaterThan(0.05);
    play(8);
    expect(petSteps.at(-1)?.moving).toBe(false);
    expect(getDistance(getPosition(), body.object.position)).toBeGreaterThan(0.5);
    expect(getDistance(getPosition(), body.object.position)).toBeLessThan(1.1);
    // About 27 away, with a single frame to get there. No walking speed covers that, so the pet
    // has to be placed near its owner directly.
    body.object.position.set(30, 0, 0);
    play(0.02);
    expect(getDistance(getPosition(), body.object.position)).toBeLessThan(1.1);
  },
);

test.each([true, false])('a pet keeps up with its owner (on real legs: %s)', realistic => {
  const { body, play, getPosition } = createSomeone({ pet: 2 }, { realistic });
  play(0.1);
  for (let frame = 0; frame < 150; frame += 1) {
    // 0.06 per frame is 3 metres per second, kept up for 3 seconds.
    body.object.position.z += 0.06;
    play(0.02, 'walk');
  }
  expect(getDistance(getPosition(), body.object.position)).toBeLessThan(1.1);
});

test('a step of 0 seconds does not move the pet', () => {
  const { wrapped, getPosition, play } = createSomeone({ pet: 1 });
  play(0.1);
  const before = getPosition();
  wrapped.animate('idle', 0);
  // Exact equality also catches a division by the step, which would turn the position into NaN.
  expect(getPosition().toArray()).toEqual(before.toArray());
});

test('a pet stays out of the furniture, but steps over a rug', () => {
  const around = { min: { x: 0.5, y: 0, z: -1 }, max: { x: 1.2, y: 1, z: 0 } };
  setPetObstacles([around]);
  expect(createSomeone({ pet: 1 }).play(0.02).x).toBeLessThanOrEqual(0.2 + 0.42 * 1.3);
  // The same box, but only 0.1 high. It must not push the pet away from its usual place at 0.715.
  setPetObstacles([{ ...around, max: { ...around.max, y: 0.1 } }]);
  expect(createSomeone({ pet: 1 }).play(0.02).x).toBeCloseTo(0.715);
});

test('a pet hops onto a seat, rests there, and hops down again to follow its owner', () => {
  const { wrapped, petSteps, play, getPosition } = createSomeone({ pet: 1 });
  play(0.1);
  const spot = { x: 1, y: 0.5, z: 0, heading: 1, pose: 'lie', exit: { x: 1, y: 0, z: 1 } } as const;
  let highest = 0;
  // Each frame passes a new spot object whose heading creeps from 0.5 towards 1. The pet must
  // still finish its hop instead of starting again each time.
  for (let frame = 0; frame < 100; frame += 1) {
    // The owner still turns a little while settling down.
    wrapped.setPetRest?.({ ...spot, heading: 1 - 0.5 * 0.9 ** frame });
    highest = Math.max(highest, play(0.02, 'sit').y);
  }
  // The seat is 0.5 high, so a peak above 0.6 shows that the pet jumps in an arc and doesn't just
  // slide up.
  expect(highest).toBeGreaterThan(0.6);
  expect(getPosition().toArray()).toEqual([1, 0.5, 0].map(value => expect.closeTo(value)));
  expect(petSteps.at(-1)).toMatchObject({ moving: false, pose: 'lie' });
  wrapped.setPetRest?.(null);
  // The hop down has to end at `exit`, so the pet is expected there before it returns to its
  // owner's side.
  expect(play(0.76).distanceTo(new Vector3(1, 0, 1))).toBeLessThan(0.1);
  expect(play(4).x).toBeCloseTo(0.715, 1);
});

test('a pet circles its owner on a platform, unless the user prefers less motion', () => {
  const { getPosition, play, body } = createSomeone({ pet: 1 }, { stageRadius: 1.2 });
  // Only the owner is raised. The pet's height is expected to stay near 0.
  body.object.position.y = 0.55;
  const start = play(0.02);
  expect(getDistance(start, new Vector3())).toBeCloseTo(0.663);
  expect(start.y).toBeCloseTo(0);
  expect(getDistance(play(2), start)).toBeGreaterThan(0.3);
  // This setting outlives the test, so it is set back to 'system' below. The calm pet is created
  // after the change, and must be in the same place after one frame as after two more seconds.
  setMotionPreference('reduce');
  const calm = createSomeone({ pet: 1 }, { stageRadius: 1.2 });
  expect(calm.play(0.02)).toEqual(calm.play(2));
  expect(calm.petSteps.at(-1)?.moving).toBe(false);
  setMotionPreference('system');
  expect(getPosition().y).toBeCloseTo(0);
});

test('a rolling pet stays above the floor, and stands upright afterwards', () => {
  const { wrapped, pet, play } = createSomeone({ pet: 1, petName: 'Mo' });
  play(0.1);
  // The pet's own upward direction in the world: `y` is 1 when it stands and -1 when it lies on
  // its back.
  const upright = () =>
    new Vector3(0, 1, 0).applyQuaternion(
      new Quaternion().setFromRotationMatrix(pet?.object.matrixWorld ?? new Group().matrix),
    );
  wrapped.petTrick?.('roll');
  // Long enough for the pet to be upside down. The roll must be over 0.8 seconds later.
  play(0.6);
  expect(upright().y).toBeLessThan(-0.9);
  // The height of the pet's back is about a third of its size.
  expect(
    new Vector3(0, 0.3, 0).applyMatrix4(pet?.object.matrixWorld ?? new Group().matrix).y,
  ).toBeGreaterThanOrEqual(0);
  play(0.8);
  expect(upright().y).toBeCloseTo(1);
});

test('hides a body but not its pet and tag, and removes everything when disposed', () => {
  const { body, wrapped, pet } = createSomeone({ pet: 1, petName: 'Mo', aura: 5, trail: 1 });
  wrapped.setBodyHidden?.(true);
  // The fake body's group starts out empty, so its children are just the effects. Aura and trail
  // must be hidden like the rest of the body, which leaves the pet and then its tag, in the order
  // they were added.
  const seen = body.object.children.filter(child => child.visible);
  expect(seen).toEqual([pet?.object, wrapped.petTag]);
  wrapped.dispose();
  expect(body.object.children).toEqual([]);
  expect(body.dispose).toHaveBeenCalledOnce();
  // A name that consists of spaces counts as no name.
  expect(createSomeone({ pet: 1, petName: ' ' }).wrapped.petTag).toBeNull();
});
