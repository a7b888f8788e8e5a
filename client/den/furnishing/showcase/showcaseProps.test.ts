/*
 * Runs a den room under fake timers and checks what its showcase pieces show and play. `build`
 * puts the given items into a scene and lets a first tenth of a second pass, so a test compares
 * against a room that has already been updated. Tests then trigger effects by item index, pass
 * time and count the visible objects. Chimes are read from a mock.
 */
import { Group, InstancedMesh, type Object3D, Scene, Vector3 } from 'three';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { DenItem } from '#contract/places/denLayout.ts';
import { servePaintableCanvases } from '#rooms/themes/testing/paintableCanvases.ts';
import { defaultDen } from '#rules/den/presets.ts';
import { buildDenRoom } from '../buildDenRoom.ts';
import { playChime } from './sounds.ts';

vi.mock('./sounds.ts', () => ({ playChime: vi.fn(), playPop: vi.fn() }));

beforeEach(() => {
  servePaintableCanvases();
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

const CANNON: DenItem = { type: 'confettiCannon', x: 2, z: -1, rot: 1 };
const TANK: DenItem = { type: 'fishTank', x: -2, z: 0, rot: 0 };

function build(...items: DenItem[]) {
  const scene = new Scene();
  const room = buildDenRoom(scene, new Group(), { ...defaultDen(), items }, () => undefined);
  const visible = () => {
    const found: Object3D[] = [];
    scene.traverseVisible(part => found.push(part));
    return found;
  };
  let now = 0;
  const passSeconds = (seconds: number) => {
    // Timers run before `update` in each step of 20 ms. `now` lives on between calls, so the times
    // of successive calls add up.
    for (const until = now + 1000 * seconds; now < until; now += 20) {
      vi.advanceTimersByTime(20);
      room.update?.(now);
    }
  };
  passSeconds(0.1);
  return { room, visible, passSeconds };
}

test('confetti flies where the cannon points, lies on the floor for a while, and disappears after ten seconds', () => {
  const { room, visible, passSeconds } = build(TANK, CANNON);
  const before = visible();
  // Item 0 is the tank and there is no item 2, so neither call may add anything visible.
  room.effect('confetti', 0);
  room.effect('confetti', 2);
  passSeconds(0.1);
  expect(visible()).toHaveLength(before.length);

  room.effect('confetti', 1);
  passSeconds(6);
  const [paper] = visible().filter(part => part instanceof InstancedMesh && !before.includes(part));
  if (!(paper instanceof InstancedMesh)) throw new Error('No confetti');
  paper.computeBoundingBox();
  const { min, max } = paper.boundingBox ?? { min: new Vector3(), max: new Vector3() };
  // After six seconds every paper lies within 0.1 above the floor, and beyond the cannon's own x
  // of 2, which shows that `rot: 1` fires towards positive x.
  expect(min.y).toBeGreaterThan(0);
  expect(max.y).toBeLessThan(0.1);
  expect(min.x).toBeGreaterThan(CANNON.x);

  // At the next count the first shot is 11 seconds old and the second 5, so the three extra
  // objects belong to one shot.
  room.effect('confetti', 1);
  passSeconds(5);
  expect(visible()).toHaveLength(before.length + 3);
  passSeconds(6);
  expect(visible()).toHaveLength(before.length);
});

test('food sinks for nine seconds after the last feeding', () => {
  const { room, visible, passSeconds } = build(CANNON, TANK);
  const before = visible().length;
  room.effect('feed', 0);
  room.effect('confetti', 1);
  passSeconds(0.1);
  expect(visible()).toHaveLength(before);
  room.effect('feed', 1);
  passSeconds(5);
  // Feeding again after 5 seconds restarts the time. The food is still there 13 seconds after the
  // first feeding and gone 9.1 seconds after the second.
  room.effect('feed', 1);
  passSeconds(8);
  expect(visible()).toHaveLength(before + 1);
  passSeconds(1.1);
  expect(visible()).toHaveLength(before);
});

test('clocks strike each hour once, however many there are, and never on a hidden page', () => {
  const struck = vi.mocked(playChime);
  // Starts one second before the hour and passes three, so the hour falls inside. The flat list of
  // arguments would be [11, 11] if both clocks struck at 11.
  const heardAt = (hour: number) => {
    struck.mockClear();
    vi.setSystemTime(new Date(2027, 0, 5, hour - 1, 59, 59));
    passSeconds(3);
    return struck.mock.calls.flat();
  };
  vi.setSystemTime(new Date(2027, 0, 5, 10, 30));
  const { passSeconds } = build(
    { type: 'grandfatherClock', x: 0, z: 0, rot: 0 },
    { type: 'grandfatherClock', x: 2, z: 0, rot: 0 },
  );
  expect(struck).not.toHaveBeenCalled();
  expect(heardAt(11)).toEqual([11]);
  expect(heardAt(12)).toEqual([12]);
  expect(heardAt(13)).toEqual([1]);
  Object.assign(document, { hidden: true });
  expect(heardAt(14)).toEqual([]);
  Object.assign(document, { hidden: false });
  // Jumps over three o'clock. An hour that was skipped isn't struck late.
  vi.setSystemTime(new Date(2027, 0, 5, 15, 20));
  passSeconds(3);
  expect(struck).not.toHaveBeenCalled();
});
