/*
 * Checks who frees what: a kit that fails to load cleans up after itself, and a body disposes the
 * material copies made for it. Spies on the prototypes count the calls across all instances.
 */
import { BufferGeometry, MeshStandardMaterial } from 'three';
import { expect, test, vi } from 'vitest';
import { serveShippedModels } from '../testing/shippedModels.ts';
import { createCharacterKit } from './characterKit.ts';
import { meshesIn } from './models.ts';

test('a kit that lacks a model frees the others and says what failed', async () => {
  serveShippedModels('feminine-punk');
  const freed = vi.spyOn(BufferGeometry.prototype, 'dispose');
  await expect(createCharacterKit()).rejects.toThrow('No feminine-punk.');
  expect(freed.mock.calls.length).toBeGreaterThan(20);
});

test('a colour grade changes copies, which go with their body', async () => {
  serveShippedModels();
  const kit = await createCharacterKit();
  const freed = vi.spyOn(MeshStandardMaterial.prototype, 'dispose');
  const disposedBy = (look: object) => {
    const body = kit.create(look);
    // A mesh may have one material or several, so both cases are flattened into a list.
    const graded = meshesIn(body.object).filter(({ material }) =>
      [material].flat().some(one => one.customProgramCacheKey().endsWith(':grade:true')),
    ).length;
    // Forget earlier calls, so that only this body's disposal counts.
    freed.mockClear();
    body.dispose();
    return { graded, freed: freed.mock.calls.length };
  };
  const plain = disposedBy({});
  const graded = disposedBy({ hue: 40 });
  expect(plain.graded).toBe(0);
  // If a plain body frees 5 materials, a graded one has 5 graded meshes and frees 10.
  expect(graded).toEqual({ graded: plain.freed, freed: 2 * plain.freed });
  kit.dispose();
});
