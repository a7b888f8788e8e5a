import {
  Box3,
  BoxGeometry,
  CircleGeometry,
  CylinderGeometry,
  type Mesh,
  PlaneGeometry,
  SphereGeometry,
  Vector3,
} from 'three';
import { isRoundedBox } from '../roundedBox.ts';
import { fingerprint } from './fingerprint.ts';

/** Solids wider than this, in metres, are treated as ground below everything, and aren't looked up by position. */
const GROUND = 60;
/**
 * An object that occludes light, as a box with rounded edges. It is checked about a million times, so it only contains
 * plain numbers and vectors.
 */
export type Solid = {
  readonly min: Vector3;
  readonly max: Vector3;
  readonly middle: Vector3;
  /** Half the size of the box, without its rounded edges. */
  readonly core: Vector3;
  readonly round: number;
  /** The directions of the box's axes in the room. */
  readonly right: Vector3;
  readonly up: Vector3;
  readonly front: Vector3;
};

/**
 * Returns the signed distance from a point to the surface, in metres, which is negative inside. Returns `most` if the point
 * is at least that far away.
 */
export function getDistanceTo(solid: Solid, x: number, y: number, z: number, most: number): number {
  const { min, max, middle, core, round, right, up, front } = solid;
  if (x < min.x - most || x > max.x + most || z < min.z - most || z > max.z + most) return most;
  if (y < min.y - most || y > max.y + most) return most;
  const dx = x - middle.x;
  const dy = y - middle.y;
  const dz = z - middle.z;
  const a = Math.abs(dx * right.x + dy * right.y + dz * right.z) - core.x;
  const b = Math.abs(dx * up.x + dy * up.y + dz * up.z) - core.y;
  const c = Math.abs(dx * front.x + dy * front.y + dz * front.z) - core.z;
  const inside = Math.max(a, b, c);
  if (inside <= 0) return inside - round;
  const outA = Math.max(a, 0);
  const outB = Math.max(b, 0);
  const outC = Math.max(c, 0);
  return Math.min(most, Math.sqrt(outA * outA + outB * outB + outC * outC) - round);
}

/** Returns the solid for a mesh. Null for hollow or bent shapes. */
export function toSolid({ geometry, matrixWorld }: Mesh): Solid | null {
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
  const axis = (column: number) => new Vector3().setFromMatrixColumn(matrixWorld, column).normalize();
  const { min, max } = box.clone().applyMatrix4(matrixWorld);
  return {
    min,
    max,
    middle: box.getCenter(new Vector3()).applyMatrix4(matrixWorld),
    core: half.subScalar(round),
    round,
    right: axis(0),
    up: axis(1),
    front: axis(2),
  };
}

type Range = Pick<Box3, 'min' | 'max'>;
type Near = (x: number, y: number, z: number) => readonly Solid[];

const BLOCK = 1;
/** Size of the cells into which blocks are divided, in metres. */
const CELL = 0.5;
/** Returns the key of a block or cell. Positions a few hundred metres apart have the same key. */
const getKey = (x: number, y: number, z: number) => ((x & 2047) << 19) | ((y & 255) << 11) | (z & 2047);

/** Creates a spatial index of the solids, for points up to `reach` away from them. */
export function createLookup(solids: readonly Solid[], reach: number) {
  const blocks = new Map<number, Solid[]>();
  const prints = new Map<Solid, number>();
  const at = (place: number) => Math.floor(place / BLOCK);
  /** Calls `visit` for all blocks within `reach` of a range. */
  function eachBlock({ min, max }: Range, visit: (key: number) => void): void {
    for (let x = at(min.x - reach); x <= at(max.x + reach); x++)
      for (let y = at(min.y - reach); y <= at(max.y + reach); y++)
        for (let z = at(min.z - reach); z <= at(max.z + reach); z++) visit(getKey(x, y, z));
  }

  const isGround = ({ min, max }: Solid) => max.x - min.x > GROUND;
  const grounds = solids.filter(isGround);
  for (const solid of solids) {
    if (isGround(solid)) continue;
    eachBlock(solid, key => {
      const near = blocks.get(key);
      if (near) near.push(solid);
      else blocks.set(key, [...grounds, solid]);
    });
  }
  const inBlock: Near = (x, y, z) => blocks.get(getKey(at(x), at(y), at(z))) ?? grounds;

  function getFingerprint(solid: Solid): number {
    const { middle, core, round, right, up } = solid;
    const known = prints.get(solid);
    const print = known ?? fingerprint(Float32Array.of(...middle, ...core, round, ...right, ...up));
    if (known === undefined) prints.set(solid, print);
    return print;
  }

  return {
    /**
     * Returns a function that finds all solids within `shorter` of a point, and possibly a few more. `shorter` can't exceed
     * `reach`. Each cell is filled on first use, because most cells are never needed.
     */
    within(shorter: number): Near {
      const cells = new Map<number, readonly Solid[]>();
      const touches = (from: number, to: number, place: number) =>
        from - shorter <= (place + 1) * CELL && to + shorter >= place * CELL;
      return (x, y, z) => {
        const atX = Math.floor(x / CELL);
        const atY = Math.floor(y / CELL);
        const atZ = Math.floor(z / CELL);
        const key = getKey(atX, atY, atZ);
        const known = cells.get(key);
        if (known) return known;
        const near = inBlock(x, y, z).filter(
          ({ min, max }) =>
            touches(min.x, max.x, atX) && touches(min.y, max.y, atY) && touches(min.z, max.z, atZ),
        );
        cells.set(key, near);
        return near;
      };
    },
    /** Returns a hash of all solids that may darken a range, to detect changes. */
    fingerprint(range: Range): number {
      let print = 0;
      eachBlock(range, key => {
        let sum = 0;
        for (const solid of blocks.get(key) ?? []) sum = (sum + getFingerprint(solid)) | 0;
        print = (Math.imul(print, 31) + sum) | 0;
      });
      return print;
    },
  };
}
