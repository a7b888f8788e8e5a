/*
 * Tests the room kit through its public methods, with real three.js objects and no renderer. Each
 * test opens its own kit on empty groups, adds furniture, and then reads geometries and materials
 * back from the root. Several call `batch`, which replaces separate meshes by merged ones, so
 * anything needed from the originals must be collected before it.
 */
import {
  BoxGeometry,
  Group,
  Mesh,
  type MeshStandardMaterial,
  PlaneGeometry,
  Texture,
  TextureLoader,
} from 'three';
import { beforeEach, expect, test, vi } from 'vitest';
import { servePaintableCanvases } from '../testing/paintableCanvases.ts';
import { createRoomKit } from './roomKit.ts';

beforeEach(() => servePaintableCanvases());

function openKit(seed = 7331) {
  const root = new Group();
  const colliders = new Group();
  return { root, colliders, kit: createRoomKit(root, colliders, seed) };
}
/**
 * Looks at direct children only; meshes inside a nested group don't count.
 */
const meshesOf = (root: Group) => root.children.filter(child => child instanceof Mesh);
/**
 * Measures the geometry's own coordinates and ignores the mesh's position, so it shows room
 * coordinates only where merging has baked them in.
 */
const sizeOf = ({ geometry }: Mesh) => {
  geometry.computeBoundingBox();
  return geometry.boundingBox;
};

test('random numbers are the same on every client', () => {
  const [one, other] = [openKit().kit, openKit().kit];
  const drawn = [one.random(), one.random()];
  expect([other.random(), other.random()]).toEqual(drawn);
  // The rough texture first uses three random numbers for each of its 4500 marks.
  let state = 7331n;
  // The loop runs 13,501 times: 4500 * 3 numbers for the marks, and one more for the first number
  // the test draws.
  for (let draw = 0; draw <= 13_500; draw++) state = (state * 1664525n + 1013904223n) % 2n ** 32n;
  expect(drawn[0]).toBe(Number(state) / 2 ** 32);
});

test('a thin soft box bulges at the middle of its front and back, a thick one does not', () => {
  const { kit } = openKit();
  const thin = sizeOf(kit.box([1.2, 0.6, 0.3], [0, 0, 0], '#ffffff', 0.1, undefined, true));
  // Half of the depth 0.3 is 0.15, so the cushion bulges by 0.035 on each side, while width and
  // height stay exact.
  expect(thin?.max.toArray()).toEqual([0.6, 0.3, 0.185].map(half => expect.closeTo(half, 4)));
  const thick = sizeOf(kit.box([1.2, 0.6, 0.4], [0, 0, 0], '#ffffff', 0.9, undefined, true));
  expect(thick?.max.toArray()).toEqual([0.6, 0.3, 0.2].map(half => expect.closeTo(half, 4)));
});

test('everything that stands still is merged into one mesh per material, and stays in its place', () => {
  const { root, kit } = openKit();
  const table = kit.group(2, 3, Math.PI / 2);
  kit.box([1, 0.1, 1], [1, 0.5, 0], '#8a5a36', 0, table);
  kit.cylinder(0.1, 0.1, 0.5, [1, 0.25, 0], '#8a5a36', table);
  // A plane without an index, next to shapes that have one, checks that both kinds can be merged.
  kit.mesh(new PlaneGeometry(1, 1).toNonIndexed(), kit.material('#8a5a36'), [0, 0, 0]);
  const lamp = kit.ellipsoid([0, 2, 0], [0.2, 0.2, 0.2], '#ffe2b0', undefined, false, true);
  const ceiling = kit.box([9, 0.1, 9], [0, 5, 0], '#ffffff');
  for (const x of [1, 2]) kit.contactShadow(x, 0, 1, 1);

  kit.batch(mesh => mesh === ceiling, 'Test');

  expect(table.children).toEqual([]);
  const left = meshesOf(root);
  // The four are the wood, the glowing lamp, the ceiling that was kept out, and one mesh for both
  // contact shadows.
  expect(left).toHaveLength(4);
  expect(left).toContain(ceiling);
  const wood = left.find(mesh => mesh.material === kit.material('#8a5a36'));
  // The group's +x axis points to -z in the room.
  expect(wood && sizeOf(wood)?.min.toArray()).toEqual([-0.5, -0.5, 0].map(at => expect.closeTo(at, 4)));
  // The table top's centre lands at (2, 0.5, 2), so it ends at 2.5, 0.55 and 2.5. The minimum
  // above comes from the plane at the origin.
  expect(wood && sizeOf(wood)?.max.toArray()).toEqual([2.5, 0.55, 2.5].map(at => expect.closeTo(at, 4)));
  expect(lamp.parent).toBeNull();

  // Batching again must neither lose nor double what is already merged.
  kit.batch(mesh => mesh === ceiling, 'Test');
  expect(meshesOf(root)).toHaveLength(4);
});

test('corners between objects are dark, unless there are so many objects that shading would take minutes', () => {
  const hasShade = (count: number) => {
    const { root, kit } = openKit();
    for (let at = 0; at < count; at++) kit.box([1, 1, 1], [at, 0, 0], '#8a5a36');
    kit.batch(() => false, 'Test');
    // The attribute has to exist in both cases; with too many objects its values just stay zero.
    return meshesOf(root).some(({ geometry }) =>
      geometry.getAttribute('shade').array.some((shade: number) => shade > 0),
    );
  };
  expect([hasShade(2), hasShade(5_001)]).toEqual([true, false]);
});

test('after `shareColors`, parts of all colours are merged into one mesh', () => {
  const { root, kit } = openKit();
  kit.shareColors();
  kit.box([1, 1, 1], [0, 0, 0], '#ff0000');
  kit.box([1, 1, 1], [2, 0, 0], '#0000ff');
  kit.batch(() => false, 'Test');
  const [made, ...others] = meshesOf(root);
  expect(others).toEqual([]);
  const colors = [...(made?.geometry.getAttribute('color').array ?? [])];
  // Pure red and blue are used because 0 and 1 are the same in sRGB and linear colour.
  expect(colors.slice(0, 3)).toEqual([1, 0, 0]);
  expect(colors.slice(-3)).toEqual([0, 0, 1]);
});

test('a closed room disposes everything, including what loads later', async () => {
  const { root, colliders, kit } = openKit();
  kit.box([1, 1, 1], [0, 0, 0], '#8a5a36', 0.1);
  kit.collider([1, 1, 1], [0, 0, 0]);
  const own = kit.track(new BoxGeometry());
  kit.contactShadow(0, 0, 1, 1);
  const floor = kit.material('#c4ae91');
  kit.mesh(own, floor, [0, 0, 0]);
  // Taken before `batch`, which removes the original meshes from the root; their geometries must
  // be disposed too.
  const held = [...root.children, ...colliders.children]
    .filter(child => child instanceof Mesh)
    .flatMap(mesh => [mesh.geometry, mesh.material as MeshStandardMaterial]);
  kit.batch(() => false, 'Test');
  held.push(...meshesOf(root).map(mesh => mesh.geometry));

  const late: Texture[] = [];
  let arrive: () => void = () => undefined;
  const line = new Promise<void>(resolve => {
    arrive = resolve;
  });
  vi.spyOn(TextureLoader.prototype, 'loadAsync').mockImplementation(async () => {
    const texture = new Texture<HTMLImageElement>();
    late.push(texture);
    // Each texture is stored first and then held back until `arrive` is called, so the test
    // decides when loading ends.
    await line;
    return texture;
  });
  const loaded = kit.loadFloor(floor, 'laminate_floor_02', [4, 4]);

  const given = new Set<unknown>();
  // Listeners must be attached before `dispose`, or its events would go unnoticed.
  for (const thing of [...held, ...late]) thing.addEventListener('dispose', () => given.add(thing));
  kit.dispose();
  // The textures arrive after the room has closed. They must be disposed and must not end up on
  // the floor material.
  arrive();
  await loaded;

  expect([...held, ...late].filter(thing => !given.has(thing))).toEqual([]);
  expect(floor.map).toBeNull();
});
