import {
  Box3,
  BoxGeometry,
  BufferAttribute,
  type BufferGeometry,
  CircleGeometry,
  CylinderGeometry,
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
  const core = half.subScalar(round);
  const center = box.getCenter(new Vector3()).applyMatrix4(matrixWorld);
  const [ax, ay, az, , bx, by, bz, , cx, cy, cz] = matrixWorld.elements;
  return {
    bounds: box.clone().applyMatrix4(matrixWorld).expandByScalar(FARTHEST),
    distance(x, y, z) {
      const [dx, dy, dz] = [x - center.x, y - center.y, z - center.z];
      const a = Math.abs(dx * ax + dy * ay + dz * az) / scale.x - core.x;
      const b = Math.abs(dx * bx + dy * by + dz * bz) / scale.y - core.y;
      const c = Math.abs(dx * cx + dy * cy + dz * cz) / scale.z - core.z;
      const [oa, ob, oc] = [Math.max(a, 0), Math.max(b, 0), Math.max(c, 0)];
      return Math.sqrt(oa * oa + ob * ob + oc * oc) + Math.min(Math.max(a, b, c), 0) - round;
    },
  };
}

const cellOf = (x: number, y: number, z: number) =>
  (Math.floor(x) + 500) * 1e6 + (Math.floor(y) + 500) * 1e3 + Math.floor(z) + 500;

/**
 * Works out once, while a room is built, how little light reaches into its corners: a number for each corner of a
 * geometry, 0 in the open and 1 deep between things. It costs nothing afterwards.
 */
export function createCornerShade(meshes: readonly Mesh[]): (geometry: BufferGeometry) => void {
  const cells = new Map<number, Solid[]>();
  const grounds: Solid[] = [];
  for (const solid of meshes.map(solidOf)) {
    if (!solid) continue;
    const { min, max } = solid.bounds;
    if (max.x - min.x > GROUND) {
      grounds.push(solid);
      continue;
    }
    for (let x = Math.floor(min.x); x <= max.x; x++)
      for (let y = Math.floor(min.y); y <= max.y; y++)
        for (let z = Math.floor(min.z); z <= max.z; z++) {
          const cell = cellOf(x, y, z);
          const near = cells.get(cell);
          if (near) near.push(solid);
          else cells.set(cell, [solid]);
        }
  }

  function shadeAt(at: Vector3, out: Vector3): number {
    const near = cells.get(cellOf(at.x, at.y, at.z)) ?? [];
    let shade = 0;
    for (const { reach, weight } of STEPS) {
      const [x, y, z] = [at.x + out.x * reach, at.y + out.y * reach, at.z + out.z * reach];
      let open: number = reach;
      for (const solid of near) open = Math.min(open, solid.distance(x, y, z));
      for (const solid of grounds) open = Math.min(open, solid.distance(x, y, z));
      shade += weight * Math.min(MOST, 1 - open / reach);
    }
    return Math.min(1, shade);
  }

  return geometry => {
    const places = geometry.getAttribute('position');
    const normals = geometry.getAttribute('normal');
    const shades = new Float32Array(places.count);
    const at = new Vector3();
    const out = new Vector3();
    for (let corner = 0; corner < places.count; corner++)
      shades[corner] = shadeAt(
        at.fromBufferAttribute(places, corner),
        out.fromBufferAttribute(normals, corner),
      );
    geometry.setAttribute('shade', new BufferAttribute(shades, 1));
  };
}
