/*
 * Loads the built GLB files from the assets folder and checks their bounds and material names.
 * Changes to `furniture.ts` therefore count here only after `build.ts` has written the files
 * again.
 */
import { readFileSync } from 'node:fs';
import { resolve } from 'node:path';
import { Box3, Vector3 } from 'three';
import { GLTFLoader } from 'three/addons/loaders/GLTFLoader.js';
import { expect, test } from 'vitest';
import { getMaterials, getMeshes } from '#scene/models.ts';

/** The lounge relies on the names of the materials it recolours, and on the proportions of each piece. */
test.each([
  { name: 'tableCoffee', materials: ['wood'], height: [0.34, 0.36], depth: 0.56 },
  { name: 'pottedPlant', materials: ['wood', 'plant'], height: [1, 2], depth: 1.3 },
  { name: 'lampRoundFloor', materials: ['metal', 'lamp'], height: [3.8, 4.2], depth: 1.01 },
  { name: 'books', materials: [], height: [0.1, 0.5], depth: 1.5 },
])('$name stands on the floor and has the right proportions', async ({ name, materials, height, depth }) => {
  const file = readFileSync(resolve(import.meta.dirname, `../../assets/lounge/furniture/${name}.glb`));
  // Copying into a new array gives the loader a buffer that holds exactly this file, since a Node
  // buffer can be a view into a larger one.
  const { scene } = await new GLTFLoader().parseAsync(new Uint8Array(file).buffer, '');
  const box = new Box3().setFromObject(scene);
  const size = box.getSize(new Vector3());
  expect(box.min.y).toBeCloseTo(0, 2);
  // Sizes are compared relative to the width. The coffee table is 2.6 wide and about 0.91 high,
  // which gives 0.35.
  expect(size.y / size.x).toBeGreaterThan(height[0] ?? 0);
  expect(size.y / size.x).toBeLessThan(height[1] ?? 0);
  expect(size.z / size.x).toBeLessThanOrEqual(depth);
  const names = getMeshes(scene).flatMap(mesh => getMaterials(mesh).map(material => material.name));
  expect(names).toEqual(expect.arrayContaining(materials));
});
