/*
 * Runs the avatars of a room against a fake session, fake bodies and fake canvases, without a
 * browser or a renderer. `openRoom` builds the scene and returns the handles that the tests use,
 * and `pass` plays frames by moving the fake clock and calling `update`. Tests change the same
 * `avatars` map that they gave to the session, so a change takes effect at the next `update`.
 * Bodies appear only after `open` has delivered the kit. Each test then looks at the recorded
 * poses, the calls to `dispose`, or what `pick` returns.
 */
import { Group, PerspectiveCamera, Ray, Scene, Vector3 } from 'three';
import { beforeEach, expect, test, vi } from 'vitest';
import type { CharacterPose } from '#characters/body/characterBody.ts';
import type { RoomAvatar } from '#contract/loungeHub.ts';
import type { DenWall } from '#contract/places/denLayout.ts';
import { normalizeAppearance } from '#rules/appearance/normalize.ts';
import type { AvatarPosition } from '../../session/loungeSession.ts';
import { fakeSession } from '../../testing/fakeSession.ts';
import type { CameraView } from '../loungeScene.ts';
import { createEmptyPlan } from '../surroundings/roomPlan.ts';
import { getSeating } from '../surroundings/seating.ts';
import { createSceneAvatars } from './sceneAvatars.ts';

/**
 * Far enough from 0 that the first `update` already searches for pet places, because `petPlacesAt`
 * starts at 0 and the interval is 400 ms.
 */
const CLOCK_START = 100_000;

/** Provides canvases that accept every drawing call. */
function serveCanvases(): void {
  // Every property reads as a function that returns `{ width: 10 }`, which also serves
  // `measureText`. Assignments are accepted and dropped, so a property such as `font` still reads
  // as a function afterwards.
  const paint = new Proxy({}, { get: () => () => ({ width: 10 }), set: () => true });
  vi.stubGlobal('document', { createElement: () => ({ getContext: () => paint, width: 1, height: 1 }) });
}
beforeEach(() => {
  // `performance` must be faked together with the timers, because `pass` hands `performance.now()`
  // to `update` as the frame's time.
  vi.useFakeTimers({ now: 0, toFake: ['setTimeout', 'clearTimeout', 'performance'] });
  vi.advanceTimersByTime(CLOCK_START);
  serveCanvases();
});

const createPerson = (connectionId: string, given: Partial<RoomAvatar> = {}): RoomAvatar => ({
  connectionId,
  userId: `user-${connectionId}`,
  x: 3,
  z: 4,
  heading: 0,
  seat: null,
  sentAt: 0,
  appearance: normalizeAppearance({}),
  usingTablet: false,
  decorating: false,
  ...given,
});

function openRoom(people: readonly RoomAvatar[]) {
  const avatars = new Map(people.map(person => [person.connectionId, person]));
  const self = avatars.get('me');
  // Only a person with the connection id `me` becomes the user. Without one, `self` is left out of
  // the overrides.
  const { session } = fakeSession({ avatars, ...(self && { self }) });
  const scene = new Scene();
  const made: { object: Group; poses: CharacterPose[]; dispose: () => void; emote: () => boolean }[] = [];
  const create = vi.fn(() => {
    const poses: CharacterPose[] = [];
    const object = new Group();
    const body = {
      object,
      poses,
      // Keeps every pose in order, so that `poses.at(-1)` is the pose of the latest frame.
      animate: (pose: CharacterPose) => poses.push(pose),
      emote: vi.fn(() => true),
      turnHead: vi.fn(),
      // Puts the top of the head 1.8 m above the body's origin, in world coordinates, so it
      // follows the body onto a seat.
      getHeadTop: (into: Vector3) => object.localToWorld(into.set(0, 1.8, 0)),
      backDepth: 0.16,
      setSeat: vi.fn(),
      dispose: vi.fn(() => object.removeFromParent()),
    };
    made.push(body);
    return body;
  });
  const view = {
    camera: new PerspectiveCamera(),
    view: 'follow' as CameraView,
    isScreenFocused: false,
    // Reads a variable that is declared further down. This works because the function isn't called
    // before the first `update`.
    hidesOwnBody: () => isFirstPerson,
  };
  let isFirstPerson = false;
  let own: AvatarPosition | null = self ?? null;
  const canvas = { dataset: {} } as HTMLCanvasElement;
  const seating = getSeating(undefined);
  // The list of walls can be changed, and `pick` reads it on each call, so a test can add a wall
  // after the room was created.
  const plan = { ...createEmptyPlan(seating), walls: [] as DenWall[] };
  const room = createSceneAvatars({
    scene,
    canvas,
    session,
    plan,
    camera: view,
    getOwnPosition: () => own,
    userInfo: userId => ({
      displayName: userId,
      accentColor: null,
      speaking: false,
      muted: false,
      deafened: false,
      sharingScreen: false,
    }),
    compile: async () => undefined,
  });
  // Plays frames of 33 ms. The asynchronous advance also lets pending promises such as `compile`
  // settle before the next `update`, which a synchronous one wouldn't do. 60 frames are about two
  // seconds.
  const pass = async (frames: number) => {
    for (let frame = 0; frame < frames; frame += 1) {
      await vi.advanceTimersByTimeAsync(33);
      room.update(0.033, performance.now());
    }
  };
  return {
    room,
    view,
    plan,
    canvas,
    scene,
    session,
    avatars,
    made,
    create,
    seating,
    pass,
    open: () => room.setBodies({ create, prepare: async () => undefined }),
    setOwn: (place: AvatarPosition) => {
      own = place;
    },
    setFirstPerson: (on: boolean) => {
      isFirstPerson = on;
    },
  };
}

// Covers the whole life of a body: waiting for the kit, creation, replacement and removal.
test('bodies are created one per frame, and an old body stays until the new one is ready', async () => {
  const { room, made, create, avatars, pass, open } = openRoom(['a', 'b', 'c'].map(id => createPerson(id)));
  await pass(2);
  expect(room).toMatchObject({ count: 3, bodies: 0 });
  open();
  await pass(1);
  expect(create).toHaveBeenCalledTimes(1);
  await pass(5);
  expect(room.bodies).toBe(3);

  // A new object with the same appearance doesn't rebuild the body, but using the tablet does.
  avatars.set('a', createPerson('a'));
  await pass(3);
  expect(create).toHaveBeenCalledTimes(3);
  avatars.set('a', createPerson('a', { usingTablet: true }));
  // Calls `update` without `pass`, so no promise can settle in between. The new body isn't ready
  // yet, and the old one must still be there.
  room.update(0.033, performance.now());
  expect(made[0]?.dispose).not.toHaveBeenCalled();
  await pass(3);
  expect(create).toHaveBeenLastCalledWith(expect.anything(), { tablet: true });
  expect(made[0]?.dispose).toHaveBeenCalledOnce();

  avatars.delete('b');
  await pass(1);
  expect(made[1]?.dispose).toHaveBeenCalledOnce();
  expect(room.count).toBe(2);
});

// An empty list in the session means being offline, not that everyone has left, so it removes
// nobody.
test('other people keep their bodies while offline and after reconnecting', async () => {
  const maya = createPerson('maya');
  const { room, made, create, avatars, pass, open } = openRoom([maya, createPerson('me')]);
  open();
  await pass(5);
  avatars.clear();
  await pass(5);
  expect(room.bodies).toBe(2);

  // The user returns with a new connection id while Maya keeps hers. That makes three bodies in
  // total, for `maya`, `me` and `me again`, and only the one of the old `me` is disposed.
  avatars.set('maya', maya).set('me again', createPerson('me again'));
  await pass(5);
  expect(create).toHaveBeenCalledTimes(3);
  expect(made.map(({ dispose }) => vi.mocked(dispose).mock.calls.length)).toEqual([0, 1, 0]);
});

test('a person sits on their seat, stands if the seat no longer exists, and walks while moving', async () => {
  const { made, avatars, seating, pass, open, session } = openRoom([createPerson('a', { seat: 3 })]);
  open();
  await pass(4);
  const [body] = made;
  const [x, z] = seating.seats[3] ?? [0, 0];
  const at = () => body?.object.getWorldPosition(new Vector3());
  expect(at()?.y).toBeCloseTo(0.55);
  // The distance from the seat's position equals the fake body's `backDepth` of 0.16.
  expect(Math.hypot((at()?.x ?? 0) - x, (at()?.z ?? 0) - z)).toBeCloseTo(0.16);
  expect(body?.poses.at(-1)).toBe('sit');
  // This seat isn't in the plan, so the person ends up standing at their own position, where x is
  // 3.
  avatars.set('a', createPerson('a', { seat: 99 }));
  await pass(60);
  expect(body?.poses.at(-1)).toBe('idle');
  expect(at()?.x).toBeCloseTo(3);

  const now = performance.now();
  // Two samples that lead from x = 3 to x = 3 + 200 / 100 = 5 within 200 ms.
  const motion = [0, 200].map(t => ({ t: now + t, x: 3 + t / 100, z: 4, heading: 0 }));
  Object.assign(session, { motion: new Map([['a', motion]]) });
  // 7 frames are 231 ms, and the person is still walking then. After 20 more frames they have
  // arrived and stand still.
  await pass(7);
  expect(body?.poses.at(-1)).toBe('walk');
  await pass(20);
  expect(at()?.x).toBeCloseTo(5);
  expect(body?.poses.at(-1)).toBe('idle');
});

test('a ring announces people who join later, and a click finds them, but never the user or anyone behind a wall', async () => {
  const early = [createPerson('early', { x: 9 }), createPerson('me', { x: 3, z: 2 })];
  const { room, canvas, avatars, scene, plan, view, pass } = openRoom(early);
  // Entering the room took a while, but people who were there first still aren't announced.
  vi.advanceTimersByTime(10_000);
  // The first `update` adds everyone while the user has no avatar yet, so `isLater` is false for
  // both people.
  await pass(1);
  expect(canvas.dataset.joinPulses).toBeUndefined();
  avatars.set('late', createPerson('late'));
  await pass(1);
  expect(canvas.dataset.joinPulses).toBe('1');
  // Runs along z at x = 3, through the user at z = 2 and then through `late` at z = 4. The user is
  // nearer but is skipped, and `early` is 6 m to the side.
  const ray = new Ray(new Vector3(3, 1, -5), new Vector3(0, 0, 1));
  expect(room.pick(ray)).toMatchObject({ userId: 'user-late' });
  // Walls are checked from the camera, not from the ray's origin. The camera is still at 0, 0, and
  // its line to `late` at 3, 4 crosses this wall at x = 2.25.
  plan.walls.push({ x1: -5, z1: 3, x2: 5, z2: 3 });
  expect(room.pick(ray)).toBeNull();
  view.view = 'overview';
  expect(room.pick(ray)).toMatchObject({ userId: 'user-late' });
  await pass(60);
  avatars.delete('late');
  await pass(1);
  expect(room.pick(ray)).toBeNull();
  room.dispose();
  expect(scene.children).toEqual([]);
});

test('the user does not see their own body in first person, except in a mirror', async () => {
  const { room, made, pass, open, setFirstPerson } = openRoom([createPerson('me')]);
  open();
  await pass(4);
  // Reads the visibility of the body's parent, because that is the object the avatar hides.
  const isSeen = () => made[0]?.object.parent?.visible;
  expect(isSeen()).toBe(true);
  setFirstPerson(true);
  await pass(1);
  expect(isSeen()).toBe(false);
  // Takes effect at once, without another `update`, because a mirror is drawn between two frames
  // of the avatars.
  room.setMirrored(true);
  expect(isSeen()).toBe(true);
  room.setMirrored(false);
  expect(isSeen()).toBe(false);
});

test('hides a body while the camera is inside it', async () => {
  const { room, view, made, pass, open } = openRoom([createPerson('me', { x: 9 }), createPerson('other')]);
  open();
  await pass(4);
  // The other person stands at x = 3, z = 4. From x = 2.4 the camera is 0.6 m away, outside the
  // head radius of 0.42. From 2.8 it is 0.2 m away and inside, unless it is well above the head,
  // as at a height of 3.
  const seenFrom = async (x: number, y: number) => {
    view.camera.position.set(x, y, 4);
    await pass(1);
    return made[1]?.object.parent?.visible;
  };
  expect([await seenFrom(2.4, 1.6), await seenFrom(2.8, 1.6), await seenFrom(2.8, 3)]).toEqual([
    true,
    false,
    true,
  ]);
  room.dispose();
});

test('a person at the position of the camera cannot be clicked', async () => {
  // `open` isn't called here: people can be picked before they have a body.
  const { room, view, pass } = openRoom([
    createPerson('me'),
    createPerson('close', { x: 3.2 }),
    createPerson('far', { z: 9 }),
  ]);
  // Only 0.2 m from `close`, which is within the head radius, so the ray passes on to `far`.
  view.camera.position.set(3, 1.6, 4);
  await pass(2);
  const ahead = new Ray(new Vector3(3, 1.6, 4), new Vector3(0, 0, 1));
  expect(room.pick(ahead)).toMatchObject({ userId: 'user-far' });
  // From 4 m away `close` is visible again. The ray misses their axis by 0.2 m, which is within
  // the pick radius of 0.4, and they are nearer than `far`.
  view.camera.position.set(3, 1.6, 0);
  await pass(2);
  expect(room.pick(new Ray(new Vector3(3, 1.6, 0), new Vector3(0, 0, 1)))).toMatchObject({
    userId: 'user-close',
  });
  room.dispose();
});
