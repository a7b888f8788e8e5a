import { type Material, type Mesh, RingGeometry } from 'three';
import type { RoomKit } from '../roomKit.ts';

type FlatRing = {
  readonly x: number;
  readonly z: number;
  /** Height above the floor. */
  readonly y: number;
  readonly radii: readonly [x: number, z: number];
  /** Radius of the hole in the middle, as a share of the outer radius. */
  readonly hole?: number;
  readonly material: Material;
};

/** Adds a round or oval rug, or a stripe of one. */
export function layFlatRing(kit: RoomKit, { x, z, y, radii, hole = 0, material }: FlatRing): Mesh {
  // Without a hole, the disc gets additional inner vertices, which store the ambient occlusion below objects on the rug.
  const ring = kit.mesh(kit.track(new RingGeometry(hole, 1, 72, hole > 0 ? 1 : 12)), material, [x, y, z]);
  ring.rotation.x = -Math.PI / 2;
  ring.scale.set(radii[0], radii[1], 1);
  ring.castShadow = false;
  return ring;
}
