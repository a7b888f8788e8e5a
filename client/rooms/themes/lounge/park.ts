/*
 * Plants a park around the house from a fixed list of trees that is computed once, when the module
 * loads. Each tree becomes one trunk and three overlapping tufts of leaves. All trees share two
 * geometries, and none of them casts a shadow.
 */
import { CylinderGeometry, IcosahedronGeometry } from 'three';
import type { RoomKit } from '../kit/roomKit.ts';

const FOLIAGE = ['#657d61', '#7f926a', '#8e9b73'] as const;
type Tree = readonly [x: number, z: number, color: number];

const count = (trees: number, tree: (at: number) => Tree): Tree[] =>
  Array.from({ length: trees }, (_, at) => tree(at));

/** Staggered rows of trees on all sides of the house. */
const TREES: readonly Tree[] = [
  ...count(17, at => [-17 - (at % 3) * 4, -23 + 3 * at, at]),
  ...count(17, at => [17 + (at % 3) * 4, -23 + 3 * at, at + 1]),
  ...count(12, at => [-16 + 3 * at, -17 - (at % 2) * 4, at + 2]),
  ...count(12, at => [-16 + 3 * at, 17 + (at % 2) * 4, at]),
];

export function plantPark(kit: RoomKit): void {
  const crown = kit.track(new IcosahedronGeometry(1.7, 1));
  const trunk = kit.track(new CylinderGeometry(0.13, 0.22, 3.5, 7));
  for (const [x, z, color] of TREES) {
    kit.mesh(trunk, kit.material('#65503d'), [x, 1.65, z]).castShadow = false;
    // The tufts climb from one side to the other: offsets of -0.75, 0 and 0.75 in x go with
    // heights of 3.3, 3.95 and 4.6.
    for (const [at, offset] of [-1, 0, 1].entries()) {
      const leaves = kit.material(FOLIAGE[color % 3] ?? FOLIAGE[0]);
      const tuft = kit.mesh(crown, leaves, [x + offset * 0.75, 3.3 + at * 0.65, z]);
      tuft.scale.set(1, 1.3, 0.9);
      tuft.castShadow = false;
    }
  }
}
