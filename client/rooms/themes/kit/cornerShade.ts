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

type Solid = {
  readonly bounds: Box3;
  /** Metres to its surface, negative inside. */
  distance(x: number, y: number, z: number): number;
};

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
  const { x: coreX, y: coreY, z: coreZ } = half.subScalar(round);
  const { x: midX, y: midY, z: midZ } = box.getCenter(new Vector3()).applyMatrix4(matrixWorld);
  // The directions of its sides in the room.
  const [xx, xy, xz, , yx, yy, yz, , zx, zy, zz] = matrixWorld
    .clone()
    .scale(new Vector3(1 / scale.x, 1 / scale.y, 1 / scale.z)).elements;
  return {
    bounds: box.clone().applyMatrix4(matrixWorld).expandByScalar(FARTHEST),
    // Asked for a million times: plain numbers, nothing made anew.
    distance(x, y, z) {
      const dx = x - midX;
      const dy = y - midY;
      const dz = z - midZ;
      const a = Math.abs(dx * xx + dy * xy + dz * xz) - coreX;
      const b = Math.abs(dx * yx + dy * yy + dz * yz) - coreY;
      const c = Math.abs(dx * zx + dy * zy + dz * zz) - coreZ;
      const inside = Math.max(a, b, c);
      if (inside <= 0) return inside - round;
      const outA = Math.max(a, 0);
      const outB = Math.max(b, 0);
      const outC = Math.max(c, 0);
      return Math.sqrt(outA * outA + outB * outB + outC * outC) - round;
    },
  };
}

const isGround = ({ bounds }: Solid) => bounds.max.x - bounds.min.x > GROUND;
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
  const grounds = solids.filter(isGround);
  for (const solid of solids) {
    if (isGround(solid)) continue;
    const { min, max } = solid.bounds;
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
      for (const solid of near) open = Math.min(open, solid.distance(x, y, z));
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
