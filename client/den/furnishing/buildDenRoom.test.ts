/*
 * Builds whole dens in a bare three.js scene and checks what a user would notice: lights, doors,
 * the view from above, and how unknown styles and failures are handled. `build` merges a few
 * changes into an empty den and returns the room with its scene and colliders. The tests then
 * search the scene graph or count colliders, so nothing is rendered.
 */
import { Group, Mesh, type Object3D, PointLight, Scene, SpotLight } from 'three';
import { beforeEach, expect, test, vi } from 'vitest';
import type { DenLayout } from '#contract/places/denLayout.ts';
import { servePaintableCanvases } from '#rooms/themes/testing/paintableCanvases.ts';
import { defaultDen } from '#rules/den/presets.ts';
import { styledDoorWalls } from '#rules/den/room/walls.ts';
import { buildDenRoom } from './buildDenRoom.ts';

beforeEach(() => servePaintableCanvases());

const EMPTY: DenLayout = { ...defaultDen(), items: [] };
/**
 * A wall across the room in four pieces. Doors are identified by their index in `walls`: 1 is a
 * wooden door and 2 a curtain. The last piece is a door without a style, so it isn't among the
 * styled doors.
 */
const HALL: DenLayout = {
  ...EMPTY,
  walls: [
    { x1: -6, z1: 0, x2: 0, z2: 0 },
    { x1: 0, z1: 0, x2: 1, z2: 0, door: true, style: 'wood' },
    { x1: 1, z1: 0, x2: 3, z2: 0, door: true, style: 'curtain' },
    { x1: 3, z1: 0, x2: 6, z2: 0, door: true },
  ],
};

function build(den: Partial<DenLayout>) {
  const scene = new Scene();
  const colliders = new Group();
  const onError = vi.fn();
  const room = buildDenRoom(scene, colliders, { ...EMPTY, ...den }, onError);
  // Searches the scene again on each call, so it also sees changes made after the build.
  const find = (test: (part: Object3D) => boolean) => {
    const found: Object3D[] = [];
    scene.traverse(part => test(part) && found.push(part));
    return found;
  };
  return { scene, colliders, room, onError, find };
}

test('larger rooms have more lights, and the ceiling lamp can be removed or brightened', () => {
  const lights = (den: Partial<DenLayout>) =>
    build(den).find(part => part instanceof PointLight || part instanceof SpotLight);
  expect(lights({})).toHaveLength(2);
  expect(lights({ size: 14 })).toHaveLength(6);
  expect(lights({ pendant: { x: 0, z: 0, hidden: true } })).toHaveLength(1);
  const spot = lights({ pendant: { x: 0, z: 0, brightness: 2 } }).find(light => light instanceof SpotLight);
  expect(spot?.intensity).toBe(52);
});

test('closed doors block the way, and doors swing away from the person who opens them', () => {
  const { room, colliders, find } = build(HALL);
  expect([...styledDoorWalls(HALL)]).toEqual([1, 2]);
  const [leaf] = find(part => part.userData.denDoor === 1 && part instanceof Group);
  const closed = colliders.children.length;
  // The set holds the doors that are closed. Door 1 is closed from the start, so this call changes
  // nothing and returns false.
  expect(room.setDoors(new Set([1, 2]), false)).toBe(false);
  expect(leaf?.rotation.y).toBeCloseTo(0);

  // The doorway is free immediately, while the door is still moving.
  expect(room.setDoors(new Set([2]), true, { x: 0.5, z: 1 })).toBe(true);
  expect(colliders.children).toHaveLength(closed - 1);
  // Plays the animation in steps of 16 ms up to 496 ms, by which time the door must be fully open.
  for (let now = 0; now < 500; now += 16) room.update?.(now);
  expect(leaf?.rotation.y).toBeCloseTo(1.3);

  // A curtain never blocks anyone.
  expect(room.setDoors(new Set([2]), false)).toBe(false);
  expect(room.setDoors(new Set([]), false)).toBe(false);
  expect(room.setDoors(new Set([1]), false)).toBe(true);
});

test('the view from above hides what would cover the room, and the normal view shows it again', () => {
  const { room, find } = build({
    ...HALL,
    items: [
      { type: 'neonSign', x: -3, z: 0.115, rot: 0 },
      { type: 'sofa', x: -3, z: 3, rot: 0 },
    ],
  });
  const visible = () =>
    find(part => {
      // Hiding a group in three.js doesn't change the `visible` flag of its children, so a mesh
      // counts only if all its ancestors are visible too.
      let isVisible = part instanceof Mesh;
      for (let at: Object3D | null = part; at; at = at.parent) isVisible &&= at.visible;
      return isVisible;
    }).length;
  const before = visible();
  room.setOverview(true);
  expect(visible()).toBeLessThan(before);
  room.setOverview(false);
  expect(visible()).toBe(before);
});

test('builds a den even if only newer versions know its floor, walls and view', () => {
  // The types don't allow these values, hence the cast below. Each must fall back to something
  // known, as an unknown mood falls back to 'warm'.
  const newer = {
    floorStyle: 'lava',
    wallStyle: 'ice',
    ceilingStyle: 'stars',
    view: 'moon',
    weather: 'fog',
    mood: 'party',
  };
  const { find, onError } = build(newer as unknown as Partial<DenLayout>);
  expect(find(part => part instanceof Mesh).length).toBeGreaterThan(10);
  expect(onError).not.toHaveBeenCalled();
});

test('a den that fails to build leaves nothing in the scene', () => {
  // Without a 2D context, painting the first texture throws in the middle of the build.
  vi.stubGlobal('document', { createElement: () => ({ getContext: () => null }) });
  const scene = new Scene();
  expect(() => buildDenRoom(scene, new Group(), EMPTY, () => undefined)).toThrow(
    'Room textures require a 2D canvas.',
  );
  // Holds because the den's root joins the scene only after everything else has been built.
  expect(scene.children).toEqual([]);
});
