/*
 * Checks the lounge furniture kit with real three.js geometry, measured through world bounding
 * boxes. One test places the whole furniture list and then looks closer at sizes, colours and
 * unknown names. The other merges a small group made by hand, without loading a kit.
 */
import {
  Box3,
  BoxGeometry,
  CanvasTexture,
  Group,
  Mesh,
  MeshBasicMaterial,
  MeshStandardMaterial,
  Vector3,
} from 'three';
import { beforeEach, expect, test } from 'vitest';
import { serveBlankCanvases, serveShippedModels } from '#characters/testing/shippedModels.ts';
import { FURNITURE } from './furniturePieces.ts';
import { loadLoungeFurnitureKit, mergeStaticMeshes } from './loungeFurnitureKit.ts';

// Loading the kit also waits for createCharacterKit, so both helpers have to run before it.
beforeEach(() => {
  serveBlankCanvases();
  serveShippedModels();
});

const sizeOf = (group: Group) => new Box3().setFromObject(group).getSize(new Vector3());

test('every piece stands on the floor, with the requested position, width and colours', async () => {
  const kit = await loadLoungeFurnitureKit();
  for (const type of Object.keys(FURNITURE)) {
    const box = new Box3().setFromObject(kit.place(type, 1, 4, -2));
    // With one decimal the tolerance is 0.05, which leaves room for the small lift above the floor
    // and for legs that start slightly higher. The next check allows 0.5, as not all furniture is
    // symmetrical.
    expect(box.min.y, type).toBeCloseTo(0.03, 1);
    expect(box.getCenter(new Vector3()).x, type).toBeCloseTo(4, 0);
  }
  expect(sizeOf(kit.place('tableCoffee', 2.1, 0, 0)).x).toBeCloseTo(2.1);
  // After a quarter turn the width lies along z.
  expect(sizeOf(kit.place('tableCoffee', 4.2, 0, 0, Math.PI / 2)).z).toBeCloseTo(4.2);

  const colorsOf = (group: Group) =>
    group.children.map(mesh => ((mesh as Mesh).material as MeshStandardMaterial).color.getHexString());
  expect(colorsOf(kit.place('books', 1, 0, 0))).toEqual(['7d8e78', 'd2b88a']);
  // Only book1 is given, so the second book must switch from its default to the matching colour.
  expect(colorsOf(kit.place('books', 1, 0, 0, 0, { book1: '#112233' }))).toEqual(['112233', 'e7d2aa']);
  expect(kit.place('spaceship', 1, 4, -2).children).toEqual([]);
  kit.dispose();
});

test('a group is merged into one mesh for each plain material, and stays in its place', () => {
  const group = new Group();
  group.position.set(5, 0, 0);
  const wood = new MeshStandardMaterial();
  // None of these may be merged: a material with a texture, one of another type, and an array,
  // even though the array holds the same wood as the planks.
  const kept = [
    new MeshStandardMaterial({ map: new CanvasTexture({} as HTMLCanvasElement) }),
    new MeshBasicMaterial(),
    [wood],
  ].map(material => new Mesh(new BoxGeometry(), material));
  const planks = [1, 2].map(x => {
    const plank = new Mesh(new BoxGeometry(), wood);
    plank.position.x = x;
    return plank;
  });
  group.add(...kept, ...planks);
  mergeStaticMeshes(group);
  // The three kept meshes plus one for both planks.
  expect(group.children).toHaveLength(4);
  const merged = group.children.find(child => !kept.some(mesh => mesh === child));
  // The group is at 5, the nearest plank at 1, and half a box is 0.5: 5 + 1 - 0.5 = 5.5. Applying
  // the group's position twice would give 10.5.
  expect(merged && new Box3().setFromObject(merged).min.x).toBe(5.5);
});
