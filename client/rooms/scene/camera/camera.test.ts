// @vitest-environment happy-dom
import { PerspectiveCamera, Vector3 } from 'three';
import { expect, test, vi } from 'vitest';
import type { DenWall } from '#contract/places/denLayout.ts';
import { denSeatLayout } from '#rules/den/seats/denSeatLayout.ts';
import { ROOM_LAYOUTS } from '#rules/rooms/themes.ts';
import type { SceneTheme } from '../surroundings/sceneTheme.ts';
import { getSeating } from '../surroundings/seating.ts';
import { seatedCameraFor } from './cameraRooms.ts';
import { createRoomCamera } from './roomCamera.ts';
import { type CameraTarget, createView, setSeatedView } from './views.ts';

/**
 * The screen hangs at z = -8 and faces +z, so the camera has to end up at a larger z to look at
 * it.
 */
const SCREEN = { centre: new Vector3(0, 2, -8), facing: new Vector3(0, 0, 1), width: 6, height: 3.4 };

/**
 * Tests move the avatar or change the room by mutating the returned `who` and `room`, which the
 * rig reads again while it runs. Themes other than Den use the seats of NightLounge.
 */
function setUp(theme: SceneTheme = 'NightLounge', avatar: Partial<CameraTarget> = {}, denHalf?: number) {
  const who: CameraTarget = { x: 1, z: 2, heading: 0, seat: null, ...avatar };
  const den = denSeatLayout({ size: 12, items: [{ type: 'bed', x: 0, z: 0, rot: 0 }] });
  const seating = getSeating(theme === 'Den' ? den : ROOM_LAYOUTS.NightLounge);
  const room = { seating, denHalf, barriers: [] as DenWall[] };
  const changes = vi.fn();
  const rig = createRoomCamera({
    canvas: document.createElement('canvas'),
    theme,
    room,
    who: () => who,
    screen: SCREEN,
    onViewChange: changes,
    onScreenFocusChange: changes,
  });
  rig.resize(16 / 9);
  // The simulated clock starts at the real time because camera moves take their start time from
  // `performance.now()`. After that, `run` advances it by a thirtieth of a second per frame,
  // without waiting.
  let now = performance.now();
  const run = (seconds: number) => {
    for (let frame = 0; frame < seconds * 30; frame += 1) {
      now += 1000 / 30;
      rig.update(1 / 30, now);
    }
  };
  // Rounds to centimetres. Adding 0 turns -0 into 0, which `toEqual` would treat as different.
  const at = () => rig.camera.position.toArray().map(value => Math.round(value * 100) / 100 + 0);
  return { rig, run, at, changes, who, room };
}

test('the camera is behind the avatar and follows them when they walk', () => {
  const avatar = { x: 1, z: 2, heading: 0, seat: null };
  const { rig, run, at, who } = setUp('Plain', avatar);
  rig.setView('follow');
  // Heading 0 faces +z, so the camera is 4.4 m behind at 2 - 4.4 = -2.4, and at a height of 1.65 +
  // 0.45 = 2.1.
  expect(at()).toEqual([1, 2.1, -2.4]);
  Object.assign(who, { x: 4 });
  run(2);
  expect(at()).toEqual([4, 2.1, -2.4]);
});

test.each([20, 30, 144])(
  'at %i frames per second the camera keeps its distance from a walking person',
  frames => {
    const { rig, who } = setUp('Plain', { x: 0, z: 0 });
    rig.setView('follow');
    const behind: number[] = [];
    for (let frame = 0; frame < 2 * frames; frame += 1) {
      // Skips a frame now and then, as on a slow device.
      if (frame % 7 === 3) continue;
      // The person walks at 3 m per second. The frame after a skipped one gets a double step, so
      // simulated time matches the distance walked.
      Object.assign(who, { x: (3 * frame) / frames });
      rig.update((frame % 7 === 4 ? 2 : 1) / frames, performance.now());
      // The first second is left out, because the camera is still building up its lag then.
      if (frame > frames) behind.push(who.x - rig.controls.target.x);
    }
    // With smoothing at rate 7, the lag settles at speed divided by rate, 3 / 7 or about 0.43 m,
    // whatever the frame rate.
    expect(Math.min(...behind)).toBeCloseTo(3 / 7, 2);
    expect(Math.max(...behind)).toBeCloseTo(3 / 7, 2);
  },
);

test('the camera moves closer while a wall is in the way, and returns afterwards', () => {
  const { rig, run, at, who } = setUp('NightLounge', { z: -8 });
  rig.setView('follow');
  run(1);
  // Unobstructed, the camera would be at -8 - 4.4 = -12.4, which is beyond the wall at -9.75.
  expect(at()[2]).toBeGreaterThan(-9.75);
  Object.assign(who, { z: 0 });
  run(3);
  expect(at()[2]).toBeCloseTo(-4.4, 1);
});

test('the user can look around with their back to a wall', () => {
  const { rig, run } = setUp('NightLounge', { z: -8 });
  rig.setView('follow');
  run(1);
  for (let frame = 0; frame < 10; frame += 1) {
    // Ten frames of 20 pixels at 0.0025 radians per pixel add up to 0.5. The turn has to survive
    // the collision code, which changes the camera's distance in the same frames.
    rig.look(-20, 0);
    run(1 / 30);
  }
  expect(rig.heading()).toBeCloseTo(0.5, 1);
});

test('the camera stays in front of a wall inside a den', () => {
  const { rig, run, at, room } = setUp('Den', { x: 0, z: 2 });
  // The barrier crosses the den at z = 0, between the person at z = 2 and the camera's intended
  // place at z = -2.4.
  room.barriers.push({ x1: -6, z1: 0, x2: 6, z2: 0 });
  rig.setView('follow');
  run(1);
  expect(at()[2]).toBeGreaterThan(0.1);
  const [, , near = 0] = at();
  room.barriers.pop();
  run(1 / 30);
  // In one frame, the camera covers 1 - exp(-6 / 30), or about 18%, of the way back. That is
  // roughly half a metre of 2.6, so a sudden jump would fail here.
  expect(at()[2]).toBeGreaterThan(near - 0.7);
  run(1);
  expect(at()[2]).toBeLessThan(-2);
});

test('stairs lift the first-person view smoothly', () => {
  const { rig, run, who, room } = setUp();
  rig.setView('follow');
  rig.setFirstPerson(true);
  run(0.1);
  const ground = (x: number) => (x > 2 ? 0.3 : 0);
  // Replaces the seating on the same room object. This works because the rig looks up
  // `room.seating` whenever it needs it.
  Object.assign(room, { seating: { ...room.seating, ground } });
  Object.assign(who, { x: 2.1 });
  run(1 / 30);
  // One frame covers about a third of the 0.3 m step, so the eyes are near 1.65 and not yet at
  // 1.85.
  expect(rig.camera.position.y).toBeLessThan(1.55 + 0.15);
  run(0.6);
  expect(rig.camera.position.y).toBeCloseTo(1.85, 2);
});

test('in first person the camera is at the eyes, and keeps its direction while moving', () => {
  const { rig, run, at, who } = setUp();
  rig.setView('follow');
  rig.setFirstPerson(true);
  run(0.1);
  expect(at()).toEqual([1, 1.55, 2]);
  // Moving the mouse 200 pixels to the left turns the view by 200 × 0.0025 = 0.5 radians.
  rig.look(-200, 0);
  run(0.1);
  const heading = rig.heading();
  expect(heading).toBeCloseTo(0.5);
  // The avatar's own heading changes too, but in first person only the mouse turns the view.
  Object.assign(who, { x: 3, heading: 2 });
  run(0.1);
  expect(at()).toEqual([3, 1.55, 2]);
  expect(rig.heading()).toBeCloseTo(heading);
});

test('sitting down moves the camera over the shoulder, and keeps it inside the room', () => {
  const { rig, run, at, who } = setUp('NightLounge');
  rig.setView('follow');
  Object.assign(who, { x: 8.4, z: 0, seat: 18 });
  rig.setSeated(true);
  run(0.2);
  // A move takes 450 ms, so it is still running after 200 ms and has finished after 700 ms.
  expect(rig.isMoving()).toBe(true);
  run(0.5);
  expect(rig.isMoving()).toBe(false);
  // The usual place 3 m behind the seat is x = 11.4. It is limited to 9.75 - 0.35 = 9.4, and this
  // shift of 2 m lowers the camera from 3 to 2.5.
  expect(at()).toEqual([9.4, 2.5, 0]);
  expect(rig.camera.fov).toBe(43);
});

test('at a table the camera moves to the board', () => {
  const { rig, run, at } = setUp('NightLounge', { seat: 0, x: -1.35, z: -3 });
  rig.setView('follow');
  rig.setTable({ target: [0, 0.8, 0], position: [0, 2, -2] });
  rig.setSeated(true);
  run(0.6);
  expect(at()).toEqual([0, 2, -2]);
});

test('the first-person view continues after leaving a table', () => {
  const { rig, run, at, who } = setUp('NightLounge', { seat: 0, x: -1.35, z: -3 });
  rig.setView('follow');
  rig.setFirstPerson(true);
  rig.setSeated(true);
  rig.setTable({ target: [0, 0.8, 0], position: [0, 2, -2] });
  run(0.6);
  expect(at()).toEqual([0, 2, -2]);
  // First person is suspended at a table, so the body is hidden here because the user is seated at
  // one.
  expect(rig.hidesOwnBody()).toBe(true);
  // The game closes a moment after the user leaves the seat.
  Object.assign(who, { seat: null, x: -3 });
  rig.setSeated(false);
  run(0.2);
  // Closing the table interrupts the move that began on standing up, and starts a new one towards
  // the eyes.
  rig.setTable(null);
  run(0.6);
  expect(at()).toEqual([-3, 1.55, -3]);
});

test('the TV fills the view, and leaving it restores the previous view', () => {
  const { rig, run, at, changes } = setUp('Cinema');
  rig.setView('overview');
  run(0.1);
  const before = { at: at(), fov: rig.camera.fov, zoom: rig.camera.zoom, far: rig.controls.maxDistance };
  rig.setScreenFocus(true);
  run(0.1);
  // The height of 3.4 decides the distance here: 1.7 / tan(21.5°) × 1.08 is about 4.66, which puts
  // the camera near z = -3.34.
  expect(at()[2]).toBeGreaterThan(-5);
  expect(at()[2]).toBeLessThan(-2);
  expect(rig.controls.enabled).toBe(false);
  rig.setScreenFocus(false);
  run(0.1);
  expect({ at: at(), fov: rig.camera.fov, zoom: rig.camera.zoom, far: rig.controls.maxDistance }).toEqual(
    before,
  );
  expect(rig.controls.enabled).toBe(true);

  rig.setScreenFocus(true);
  changes.mockClear();
  rig.setView('follow');
  // Both callbacks share one mock, so this also checks their order: the TV is reported as closed
  // before the new view is announced.
  expect(changes.mock.calls).toEqual([[false], ['follow']]);
  expect(rig.controls.minPolarAngle).toBe(0.3);
});

test('leaving the TV shows the new seat if the user has sat down in the meantime', () => {
  const { rig, run, at, who } = setUp('NightLounge');
  rig.setView('follow');
  rig.setScreenFocus(true);
  Object.assign(who, { x: 8.4, z: 0, seat: 18 });
  // While the TV fills the view, this just marks the stored view as outdated. The camera goes to
  // the seat when the TV closes.
  rig.catchUp(true);
  run(0.2);
  rig.setScreenFocus(false);
  run(0.2);
  expect(at()).toEqual([9.4, 2.5, 0]);
  expect(rig.camera.fov).toBe(43);
});

test('larger dens are shown from farther away', () => {
  const { rig, at } = setUp('Den', {}, 8);
  rig.setView('overview');
  // The scale is 8 / 6, which turns the usual position (3, 25, -19) into these values and the
  // maximum distance of 45 into 60.
  expect(at()).toEqual([4, 33.33, -25.33]);
  expect(rig.controls.maxDistance).toBe(60);
});

test('in bed, the camera looks up from the pillow', () => {
  const { rig, run, at } = setUp('Den', { x: -0.45, z: 0.85, seat: 0 });
  rig.setView('follow');
  rig.setFirstPerson(true);
  run(0.1);
  // The eyes of a person lying down are 1.5 m behind the seat's point: 0.85 - 1.5 = -0.65.
  expect(at()).toEqual([-0.45, 1, -0.65]);
});

test('in a narrow window, the camera shows a seated person from farther away', () => {
  const { rig, run } = setUp();
  rig.setView('follow');
  rig.setSeated(true);
  run(0.5);
  rig.resize(0.675);
  // Below an aspect ratio of 1.35 the zoom shrinks in proportion: 0.675 / 1.35 = 0.5. First person
  // ignores the window's shape.
  expect(rig.camera.zoom).toBeCloseTo(0.5);
  rig.setFirstPerson(true);
  expect(rig.camera.zoom).toBe(1);
});

test.each([0, 1, 2, 9, 10, 11])('the whole film is visible from log seat %i at the campfire', seat => {
  const seating = getSeating(ROOM_LAYOUTS.Campfire);
  const [x, z] = seating.seats[seat] ?? [0, 0];
  const view = createView();
  setSeatedView(view, { x, z, heading: 0, seat }, seating, seatedCameraFor('Campfire').aim);
  const camera = new PerspectiveCamera(43, 16 / 10);
  camera.position.copy(view.position);
  camera.lookAt(view.target);
  // `project` uses the inverse of the camera's world matrix, which would still be out of date
  // without this call.
  camera.updateMatrixWorld();
  for (const corner of [new Vector3(-2.4, 2.4, -9), new Vector3(2.4, 4.9, -9)]) {
    const { x: across, y: up } = corner.project(camera);
    // Projected coordinates run from -1 to 1 across the picture, so a larger value means that the
    // corner is cut off.
    expect(Math.max(Math.abs(across), Math.abs(up))).toBeLessThan(1);
  }
});
