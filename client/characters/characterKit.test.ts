/*
 * Checks what a character kit frees and how it colours bodies, using real kits built from served
 * models. Models must be served before a kit is created, because creating it loads them. Disposals
 * are counted by spies on three.js prototypes, so the counts cover every instance.
 */
import { BufferGeometry, MeshStandardMaterial } from 'three';
import { expect, test, vi } from 'vitest';
import { getMeshes } from '#scene/models.ts';
import { createCharacterKit } from './characterKit.ts';
import { serveShippedModels } from './testing/shippedModels.ts';

test('if a model is missing, disposes the others and rejects with the reason', async () => {
  serveShippedModels('feminine-punk');
  const freed = vi.spyOn(BufferGeometry.prototype, 'dispose');
  await expect(createCharacterKit()).rejects.toThrow('No feminine-punk.');
  expect(freed.mock.calls.length).toBeGreaterThan(20);
});

test('a colour grade changes copies of the materials, which are disposed with the body', async () => {
  serveShippedModels();
  const kit = await createCharacterKit();
  const freed = vi.spyOn(MeshStandardMaterial.prototype, 'dispose');
  const disposedBy = (look: object) => {
    const body = kit.create(look);
    const graded = getMeshes(body.object).filter(({ material }) =>
      [material].flat().some(one => one.customProgramCacheKey().endsWith(':grade:true')),
    ).length;
    // Forget disposals made while the body was built, so that only those of `body.dispose()`
    // count.
    freed.mockClear();
    body.dispose();
    return { graded, freed: freed.mock.calls.length };
  };
  const plain = disposedBy({});
  const graded = disposedBy({ hue: 40 });
  expect(plain.graded).toBe(0);
  // If a plain body frees 12 materials, a graded one must have 12 graded meshes and free 24: one
  // extra copy for each.
  expect(graded).toEqual({ graded: plain.freed, freed: 2 * plain.freed });
  kit.dispose();
});

test('keeps the colours of worn items under a colour grade, and removes the items with the body', async () => {
  serveShippedModels();
  const kit = await createCharacterKit();
  const look = { headItem: 2, heldItem: 1, backItem: 3 };
  const plain = kit.create({});
  const dressed = kit.create({ ...look, hue: 90 });
  const ungraded = getMeshes(dressed.object).filter(({ material }) =>
    [material].flat().every(one => !one.customProgramCacheKey().includes('grade')),
  );
  expect(ungraded.length).toBe(getMeshes(dressed.object).length - getMeshes(plain.object).length);
  // Without this, an empty list would pass the `every` check below.
  expect(ungraded.length).toBeGreaterThan(3);
  const tablet = kit.create(look, { tablet: true }).object.getObjectByName('personal-tablet');
  expect(tablet?.parent?.name).toBe('WristR');
  dressed.dispose();
  // Meshes stay attached to their item, so it is the parent that must have left the body.
  expect(ungraded.every(mesh => mesh.parent?.parent === null)).toBe(true);
  kit.dispose();
});
