import {
  Box3,
  BoxGeometry,
  BufferAttribute,
  type BufferGeometry,
  CircleGeometry,
  CylinderGeometry,
  Matrix4,
  type Mesh,
  PlaneGeometry,
  SphereGeometry,
  Vector3,
} from 'three';
import { isRoundedBox } from './roundedBox.ts';

/** How far out of a surface its surroundings are felt, in metres, and how much each distance counts. */
const STEPS = [
  { reach: 0.07, weight: 0.34 },
  { reach: 0.2, weight: 0.36 },
  { reach: 0.48, weight: 0.3 },
] as const;
const FARTHEST = 2 * 0.48;
/** What is wider lies under everything: it is not looked up by place. */
const GROUND = 60;
/** Where things press into each other it is darker than where they only touch. */
const MOST = 1.15;

/**
 * What keeps light away, as numbers, since each is asked about a million times: its bounds in the room (lowest, then
 * highest corner), its middle, half its size without the rounded edges, their radius, and the directions of its sides.
 */
type Solid = Float64Array;

const boundsOf = (solid: Solid) => {
  const [lowX = 0, lowY = 0, lowZ = 0, highX = 0, highY = 0, highZ = 0] = solid;
  return { min: new Vector3(lowX, lowY, lowZ), max: new Vector3(highX, highY, highZ) };
};

const along = (solid: Solid, axis: number, dx: number, dy: number, dz: number) =>
  Math.abs(dx * (solid[axis] ?? 0) + dy * (solid[axis + 1] ?? 0) + dz * (solid[axis + 2] ?? 0));

/** Metres from a point to the surface, negative inside; `most` if it is at least as far away. */
function distanceTo(solid: Solid, x: number, y: number, z: number, most: number): number {
  const isFar =
    x < (solid[0] ?? 0) - most ||
    x > (solid[3] ?? 0) + most ||
    z < (solid[2] ?? 0) - most ||
    z > (solid[5] ?? 0) + most ||
    y < (solid[1] ?? 0) - most ||
    y > (solid[4] ?? 0) + most;
  if (isFar) return most;
  const dx = x - (solid[6] ?? 0);
  const dy = y - (solid[7] ?? 0);
  const dz = z - (solid[8] ?? 0);
  const round = solid[12] ?? 0;
  const a = along(solid, 13, dx, dy, dz) - (solid[9] ?? 0);
  const b = along(solid, 16, dx, dy, dz) - (solid[10] ?? 0);
  const c = along(solid, 19, dx, dy, dz) - (solid[11] ?? 0);
  const inside = Math.max(a, b, c);
  if (inside <= 0) return inside - round;
  const outA = Math.max(a, 0);
  const outB = Math.max(b, 0);
  const outC = Math.max(c, 0);
  return Math.min(most, Math.sqrt(outA * outA + outB * outB + outC * outC) - round);
}

/** What a mesh keeps light away with: a box with round edges. Null for what is hollow or bent. */
function solidOf({ geometry, matrixWorld }: Mesh): Solid | null {
  const isRound = geometry instanceof SphereGeometry || geometry instanceof CylinderGeometry;
  const isFlat = geometry instanceof PlaneGeometry || geometry instanceof CircleGeometry;
  if (!isRound && !isFlat && !(geometry instanceof BoxGeometry) && !isRoundedBox(geometry)) return null;
  if (!geometry.boundingBox) geometry.computeBoundingBox();
  const box = geometry.boundingBox ?? new Box3();
  const scale = new Vector3().setFromMatrixScale(matrixWorld);
  const half = box.getSize(new Vector3()).multiply(scale).multiplyScalar(0.5);
  const least = Math.min(half.x, half.y, half.z);
  if (isFlat && least > 0.01) return null;

  const round = isRound ? 0.92 * least : Math.min(least, 0.05);
  const core = half.subScalar(round);
  const middle = box.getCenter(new Vector3()).applyMatrix4(matrixWorld);
  const { min, max } = box.clone().applyMatrix4(matrixWorld);
  // The directions of its sides in the room.
  const [xx, xy, xz, , yx, yy, yz, , zx, zy, zz] = matrixWorld
    .clone()
    .scale(new Vector3(1 / scale.x, 1 / scale.y, 1 / scale.z)).elements;
  return Float64Array.of(...min, ...max, ...middle, ...core, round, xx, xy, xz, yx, yy, yz, zx, zy, zz);
}

const cellOf = (x: number, y: number, z: number) =>
  (Math.floor(x) + 500) * 1e6 + (Math.floor(y) + 500) * 1e3 + Math.floor(z) + 500;

/**
 * Works out once, while a room is built, how little light reaches into its corners: a number for each corner of a
 * geometry, 0 in the open and 1 deep between things. It costs nothing afterwards. `frame` is where the geometry stands.
 */
export function createCornerShade(
  meshes: readonly Mesh[],
): (geometry: BufferGeometry, frame?: Matrix4) => void {
  const cells = new Map<number, Solid[]>();
  const solids = meshes.flatMap(mesh => solidOf(mesh) ?? []);
  const isGround = (solid: Solid) => (solid[3] ?? 0) - (solid[0] ?? 0) > GROUND;
  const grounds = solids.filter(isGround);
  for (const solid of solids) {
    if (isGround(solid)) continue;
    const { min, max } = boundsOf(solid);
    min.subScalar(FARTHEST);
    max.addScalar(FARTHEST);
    for (let x = Math.floor(min.x); x <= max.x; x++)
      for (let y = Math.floor(min.y); y <= max.y; y++)
        for (let z = Math.floor(min.z); z <= max.z; z++) {
          const cell = cellOf(x, y, z);
          const near = cells.get(cell);
          if (near) near.push(solid);
          else cells.set(cell, [...grounds, solid]);
        }
  }

  function shadeAt(at: Vector3, out: Vector3): number {
    const near = cells.get(cellOf(at.x, at.y, at.z)) ?? grounds;
    let shade = 0;
    for (const { reach, weight } of STEPS) {
      const x = at.x + out.x * reach;
      const y = at.y + out.y * reach;
      const z = at.z + out.z * reach;
      let open: number = reach;
      for (const solid of near) open = distanceTo(solid, x, y, z, open);
      shade += weight * Math.min(MOST, 1 - open / reach);
    }
    return Math.min(1, shade);
  }

  return (geometry, frame = new Matrix4()) => {
    const places = geometry.getAttribute('position');
    const normals = geometry.getAttribute('normal');
    const shades = new Float32Array(places.count);
    const at = new Vector3();
    const out = new Vector3();
    for (let corner = 0; corner < places.count; corner++)
      shades[corner] = shadeAt(
        at.fromBufferAttribute(places, corner).applyMatrix4(frame),
        out.fromBufferAttribute(normals, corner).transformDirection(frame),
      );
    geometry.setAttribute('shade', new BufferAttribute(shades, 1));
  };
}
