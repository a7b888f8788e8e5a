/*
 * Builds two resting places: a picnic blanket with poufs and a basket, and hammocks between trunks
 * with a string of lights. The blanket is put together from shared pieces. A hammock gets its own
 * bent cloth, while its ropes, colliders and shadow are placed in world coordinates. These must
 * follow the same angle as the group that holds the cloth and the trunks.
 */
import { DoubleSide, PlaneGeometry } from 'three';
import { CAMPFIRE_BLANKET_SPOT, CAMPFIRE_HAMMOCKS, CAMPFIRE_SEATS } from '#rules/rooms/campfire.ts';
import { SIDES, type Triple } from '#scene/pieces.ts';
import type { Part } from '../../kit/parts.ts';
import { type CampPieces, LIGHT_WOOD } from './pieces.ts';

const TRUNK = '#4b3122';
const { sin, cos } = Math;

export function spreadBlanket({ add, place, blanket, pouf, lantern }: CampPieces): void {
  const spot = CAMPFIRE_BLANKET_SPOT;
  blanket({ ...spot, size: [2.4, 1.7], colors: ['#3c6b39', '#d9c25a'] });
  for (const [at, color] of ['#2f8a5e', '#d9692c'].entries()) {
    // These poufs mark seats 31 and 32 in `CAMPFIRE_SEATS`.
    const [x, z] = CAMPFIRE_SEATS[31 + at] ?? [0, 0];
    pouf(x, z, color);
  }
  const basket = place(spot.x, spot.z - 0.55);
  add(basket, [
    ['cylinder', [0.24, 0.2, 0.24], [0, 0.16, 0], '#b98257'],
    ['cylinder', [0.25, 0.25, 0.03], [0, 0.29, 0], LIGHT_WOOD],
  ]);
  // Puts the lantern on the lid, whose top is at about 0.3.
  lantern(basket, [0, 0.3, 0]);
}

/** Creates the cloth of a hammock, which is lowest and widest in the middle. */
function hammockShape(): PlaneGeometry {
  // The 12 by 4 segments give the flat plane enough points to bend.
  const cloth = new PlaneGeometry(2.3, 0.85, 12, 4);
  const corners = cloth.getAttribute('position');
  for (let corner = 0; corner < corners.count; corner++) {
    const [x, y] = [corners.getX(corner), corners.getY(corner)];
    // Scales both directions to about -1 to 1, with 0 in the middle of the cloth.
    const [u, v] = [x / 1.15, y / 0.43];
    // Lays the plane flat by moving its y into z and writing the sag into y. The middle hangs 0.48
    // low, while the corners stay near 0. At the ends the width shrinks to 45%, so the edges lie
    // about 0.19 from the centre line.
    corners.setXYZ(corner, x, -0.38 * (1 - u * u) - 0.1 * (1 - v * v), y * (1 - 0.55 * u * u));
  }
  // The normals of the flat plane no longer fit after the points have moved.
  cloth.computeVertexNormals();
  return cloth;
}

function hangHammock({ kit, add, place, shadow, lights }: CampPieces, hammock: number, color: string): void {
  const { x, z, angle } = CAMPFIRE_HAMMOCKS[hammock] ?? { x: 0, z: 0, angle: 0 };
  const stripes = kit.canvasTexture(128, paint => {
    for (let stripe = 0; stripe < 8; stripe++) {
      paint.fillStyle = stripe % 2 ? color : '#e4e0d0';
      paint.fillRect(16 * stripe, 0, 16, 128);
    }
  });
  const cloth = kit.surface({ map: stripes, side: DoubleSide, roughness: 1 }, 1);
  // The cloth hangs in the direction of `angle`, and people in it face sideways.
  const group = place(x, z, angle - Math.PI / 2);
  add(group, [
    ['shape', hammockShape(), [0, 0.95, 0], cloth],
    ...SIDES.map((side): Part => ['cylinder', [0.18, 0.26, 4.6], [side * 2, 2.3, 0], TRUNK]),
  ]);
  /**
   * Returns a point in the hammock at height `y`. `way` and `aside` are the distances from its middle along
   * its length and to its side.
   */
  const along = (way: number, y: number, aside = 0): Triple => [
    x + sin(angle) * way + cos(angle) * aside,
    y,
    z + cos(angle) * way - sin(angle) * aside,
  ];
  for (const side of SIDES) {
    // Ropes run from the four corners of the cloth, 1.15 along and 0.19 aside, up to the trunks.
    // They depend on the measurements in `hammockShape`.
    for (const edge of SIDES) lights.rope(along(side * 1.15, 0.95, edge * 0.19), along(side * 1.9, 1.5));
    const [treeX, , treeZ] = along(side * 2, 0);
    kit.collider([0.5, 3, 0.5], [treeX, 1.5, treeZ]);
  }
  // The long side of the shadow is its depth, so it takes `angle` directly, without the quarter
  // turn used for the group.
  shadow(x, z, 1.2, 2.6, angle);
}

export function hangHammocks(camp: CampPieces): void {
  for (const [at, color] of ['#2f8a8a', '#d9692c'].entries()) hangHammock(camp, at, color);
  const [from, to] = CAMPFIRE_HAMMOCKS.map(({ x, z, angle }, at): Triple => {
    // Picks one trunk of each hammock, 2 metres from its middle: the one ahead for the first
    // hammock and the one behind for the second.
    const way = at === 0 ? 2 : -2;
    return [x + sin(angle) * way, 3.3, z + cos(angle) * way];
  });
  if (from && to) camp.lights.hang({ from, to, sag: 0.6 });
}
