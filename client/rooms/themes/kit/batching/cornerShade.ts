import { Box3, Matrix3, type Mesh, Vector3 } from 'three';
import { fingerprint } from './fingerprint.ts';
import { createLookup, getDistanceTo, toSolid } from './solids.ts';

const FARTHEST = 0.48;
/** Distances from a surface at which to look for other objects, in metres, and the weight of each. */
const STEPS = [
  { reach: 0.07, weight: 0.34 },
  { reach: 0.2, weight: 0.36 },
  { reach: FARTHEST, weight: 0.3 },
] as const;
/** Maximum occlusion. It is above 1, so that places where objects overlap are darker than places where they only touch. */
const MAX_SHADE = 1.15;

/** Caches the ambient occlusion of parts whose surroundings haven't changed. Can be a plain `Map`. */
export type ShadeMemory = {
  get(key: string): Float32Array | undefined;
  set(key: string, shades: Float32Array): void;
};

/**
 * Calculates ambient occlusion, which darkens the corners between objects. Returns one number for each vertex of a mesh,
 * from 0 in the open to 1 deep between objects. Runs once, while the room is built, so that drawing stays fast.
 */
export function createCornerShade(
  meshes: readonly Mesh[],
  memory?: ShadeMemory,
): (mesh: Mesh) => Float32Array {
  const solids = meshes.flatMap(mesh => toSolid(mesh) ?? []);
  const lookup = createLookup(solids, FARTHEST);
  const steps = STEPS.map(({ reach, weight }) => ({
    reach,
    weight,
    deepest: (1 - MAX_SHADE) * reach,
    near: lookup.within(reach),
  }));

  function shadeAt(at: Vector3, out: Vector3): number {
    let shade = 0;
    for (const { reach, weight, deepest, near } of steps) {
      const x = at.x + out.x * reach;
      const y = at.y + out.y * reach;
      const z = at.z + out.z * reach;
      let open: number = reach;
      for (const solid of near(x, y, z)) {
        open = getDistanceTo(solid, x, y, z, open);
        if (open <= deepest) break;
      }
      shade += weight * (1 - Math.max(open, deepest) / reach);
    }
    return Math.min(1, shade);
  }

  function getShades({ geometry, matrixWorld }: Mesh): Float32Array {
    const places = geometry.getAttribute('position');
    const normals = geometry.getAttribute('normal');
    const toWorld = new Matrix3().getNormalMatrix(matrixWorld);
    const shades = new Float32Array(places.count);
    const at = new Vector3();
    const out = new Vector3();
    for (let corner = 0; corner < places.count; corner++)
      shades[corner] = shadeAt(
        at.fromBufferAttribute(places, corner).applyMatrix4(matrixWorld),
        out.fromBufferAttribute(normals, corner).applyNormalMatrix(toWorld),
      );
    return shades;
  }

  return mesh => {
    if (!memory) return getShades(mesh);
    const { geometry, matrixWorld } = mesh;
    if (!geometry.boundingBox) geometry.computeBoundingBox();
    const bounds = (geometry.boundingBox ?? new Box3()).clone().applyMatrix4(matrixWorld);
    const around = lookup.fingerprint(bounds);
    const shape = geometry.getAttribute('position').array as Float32Array;
    const place = fingerprint(Float32Array.from(matrixWorld.elements));
    const key = [fingerprint(shape), place, around].join();
    const known = memory.get(key);
    if (known?.length === geometry.getAttribute('position').count) return known;
    const shades = getShades(mesh);
    memory.set(key, shades);
    return shades;
  };
}
