import { type Material, type Mesh, RingGeometry } from 'three';
import type { RoomKit } from '../roomKit.ts';

type FlatRing = {
  readonly x: number;
  readonly z: number;
  /** Above the floor. */
  readonly y: number;
  /** Along x and along z. */
  readonly radii: readonly [x: number, z: number];
  /** The share of its radius that is open in the middle. */
  readonly hole?: number;
  readonly material: Material;
};

/** A round or oval rug, or a stripe in one, lying on the floor. */
export function layFlatRing(kit: RoomKit, { x, z, y, radii, hole = 0, material }: FlatRing): Mesh {
  // Inner corners take the shade of what stands on it.
  const ring = kit.mesh(kit.track(new RingGeometry(hole, 1, 72, hole > 0 ? 1 : 12)), material, [x, y, z]);
  ring.rotation.x = -Math.PI / 2;
  ring.scale.set(radii[0], radii[1], 1);
  ring.castShadow = false;
  return ring;
}
