/*
 * Checks that skirts and coats neither ride up too far nor let the thighs poke through while
 * walking. Vertices are picked by the names of their bones and sorted into sectors around the
 * body. The hem heights while standing are the reference for the later steps.
 */
import { SkinnedMesh, Vector3 } from 'three';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { getMeshes } from '#scene/models.ts';
import { createCharacterKit } from '../../characterKit.ts';
import { serveShippedModels } from '../../testing/shippedModels.ts';
import type { CharacterBody, CharacterKit } from '../characterBody.ts';

let kit: CharacterKit;
beforeAll(async () => {
  serveShippedModels();
  kit = await createCharacterKit();
});
afterAll(() => kit.dispose());

/** Number of directions around the body to check. */
const SECTORS = 12;

/**
 * Sector 0 is in front, towards +z. `out` is the horizontal distance from the vertical axis
 * through the world's origin, so the body must stay there.
 */
type Vertex = { readonly sector: number; readonly out: number; readonly y: number };

/** Returns the vertices that move with bones of this name, relative to the middle of the body. */
function getVertices({ object }: CharacterBody, bones: RegExp): Vertex[] {
  object.updateMatrixWorld(true);
  const at = new Vector3();
  return getMeshes(object).flatMap(mesh => {
    const { position, skinIndex, skinWeight } = mesh.geometry.attributes;
    if (!(mesh instanceof SkinnedMesh && position && skinIndex && skinWeight)) return [];
    // The pattern must not have the `g` flag, which would make `test` remember its position
    // between names.
    const isMeant = mesh.skeleton.bones.map(({ name }) => bones.test(name));
    return Array.from({ length: position.count }, (_, i) => i)
      .filter(i => isMeant[skinIndex.getX(i)] && skinWeight.getX(i) > 0.4)
      .map(i => {
        mesh.getVertexPosition(i, at).applyMatrix4(mesh.matrixWorld);
        // Adding 1 keeps the angle positive, and the remainder joins sector 12 to sector 0. A
        // vertex towards +x gives 1.25 · 12 = 15, so sector 3.
        const around = Math.atan2(at.x, at.z) / (2 * Math.PI) + 1;
        return { sector: Math.round(around * SECTORS) % SECTORS, out: Math.hypot(at.x, at.z), y: at.y };
      });
  });
}
/**
 * A sector without cloth gives Infinity, so a gap that opens while walking fails the test.
 */
const getHems = (cloth: readonly Vertex[]) =>
  Array.from({ length: SECTORS }, (_, sector) =>
    Math.min(...cloth.filter(vertex => vertex.sector === sector).map(({ y }) => y)),
  );

test.each([
  { who: 'Juanita', look: { family: 'cute', look: 1 }, rises: 0.04 },
  { who: 'a short skirt', look: { body: 'feminine', head: 1, top: 1, bottom: 1, shoes: 1 }, rises: 0.12 },
  { who: 'a long coat', look: { family: 'anime', look: 8 }, rises: 0.2 },
])('cloth hangs around both legs at every step: $who', async ({ look, rises }) => {
  const body = kit.create(look);
  await vi.waitFor(() => expect(getMeshes(body.object)).not.toEqual([]));
  body.animate('idle', 0.1);
  const standing = getHems(getVertices(body, /Hem/));
  // Gets the walk going for about 0.4 seconds before anything is measured.
  for (let time = 0; time < 0.4; time += 0.02) body.animate('walk', 0.02);
  for (let moment = 0; moment < 12; moment += 1) {
    body.animate('walk', 0.06);
    const cloth = getVertices(body, /Hem/);
    const hems = getHems(cloth);
    for (const [sector, hem] of hems.entries()) {
      expect(hem - (standing[sector] ?? 0), `hem ${sector} at ${moment}`).toBeLessThan(rises);
      const widest = Math.max(...cloth.filter(vertex => vertex.sector === sector).map(({ out }) => out));
      // Legs may show below the hem, so only thigh vertices more than 2 cm above it count.
      const thigh = getVertices(body, /UpperLeg/).filter(({ y }) => y > hem + 0.02);
      const farthest = Math.max(0, ...thigh.filter(vertex => vertex.sector === sector).map(({ out }) => out));
      expect(farthest, `thigh ${sector} at ${moment}`).toBeLessThan(widest);
    }
  }
});
