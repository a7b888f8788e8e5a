/*
 * Furnishes the top of the hill with a blanket, seats, lanterns and a telescope, and lays stairs
 * up its slope. Positions are offsets from the centre of the hill, and most pieces look up the
 * height of the ground themselves. The log bench is the exception and gets its height here.
 */
import { CAMPFIRE_HILL, CAMPFIRE_SEATS, campfireEarthHeight } from '#rules/rooms/campfire.ts';
import { SIDES } from '#scene/pieces.ts';
import { repeatAround } from '../../kit/furnishings/legs.ts';
import type { Part } from '../../kit/parts.ts';
import { type CampPieces, DARK_WOOD, WOOD } from './pieces.ts';

const POUFS = ['#d9692c', '#2d63b3', '#2f8a5e', '#e2b53a'];
const STEPS = 6;

/** Builds a telescope. Its legs meet 1.25 metres above the ground. */
function standTelescope({ kit, add, place }: CampPieces): void {
  const [x, z] = [CAMPFIRE_HILL.x + 2.7, CAMPFIRE_HILL.z - 2.4];
  const stand = place(x, z, -2.4);
  repeatAround(3, angle => {
    const leg = kit.cylinder(
      0.025,
      0.035,
      1.38,
      [0.3 * Math.sin(angle), 0.62, 0.3 * Math.cos(angle)],
      WOOD,
      stand,
    );
    // The `YXZ` order applies the lean in the leg's own heading, so each leg tips towards the
    // middle. Half its length times sin 0.45 is 0.30, just the distance of its centre from the
    // axis, so the tops meet.
    leg.rotation.set(-0.45, angle, 0, 'YXZ');
  });
  // Cylinders stand upright by default. This turn leaves the tube pointing 0.85 radians, or about
  // 49 degrees, above the horizontal.
  const tilt = Math.PI / 2 - 0.85;
  add(stand, [
    ['ellipsoid', [0.07, 0.07, 0.07], [0, 1.25, 0], '#2b2622'],
    ['cylinder', [0.1, 0.08, 1.1], [0, 1.42, 0.06], '#efe0cb', { turn: [tilt, 0, 0] }],
    ['cylinder', [0.115, 0.115, 0.1], [0, 1.82, 0.4], '#d9a441', { turn: [tilt, 0, 0] }],
    ['cylinder', [0.035, 0.035, 0.16], [0, 1.03, -0.28], '#2b2622', { turn: [tilt, 0, 0] }],
  ]);
  kit.collider([0.7, 1.5, 0.7], [x, 0.75, z]);
}

function layStairs({ kit }: CampPieces): void {
  const { x, z: middle } = CAMPFIRE_HILL;
  for (let step = 0; step < STEPS; step++) {
    const z = middle + 8.6 - 0.85 * step;
    // Measures the rise of the ground per metre from two points, 0.1 metres before and behind the
    // plank.
    const slope = (campfireEarthHeight(x, z + 0.1) - campfireEarthHeight(x, z - 0.1)) / 0.2;
    const plank = kit.box(
      [1.5, 0.1, 0.34],
      [x, campfireEarthHeight(x, z) + 0.06, z],
      step % 2 ? WOOD : DARK_WOOD,
      0.03,
    );
    // A positive slope needs a negative turn about x. The plank takes only 60% of the slope's
    // angle, so it lies flatter than the ground.
    plank.rotation.x = -0.6 * Math.atan(slope);
  }
}

export function furnishHilltop(camp: CampPieces): void {
  const { add, place, blanket, pouf, lantern, logBench, lampPost } = camp;
  const { x, z, height } = CAMPFIRE_HILL;
  blanket({ x, z: z - 0.6, size: [2.2, 2.2], colors: ['#ecebf3', '#203a8a'] });
  for (const [at, color] of POUFS.entries()) {
    // The poufs mark seats 35 to 38, so the order of `CAMPFIRE_SEATS` decides where they stand.
    const [seatX, seatZ] = CAMPFIRE_SEATS[35 + at] ?? [0, 0];
    pouf(seatX, seatZ, color);
  }
  logBench({ x, y: height + 0.27, z: z + 2.6, heading: 0, length: 2.2 });
  standTelescope(camp);
  const top = place(x, z);
  for (const side of SIDES) for (const end of SIDES) lantern(top, [2.1 * side, 0, 2.1 * end], 0.9);
  add(top, [['cylinder', [0.05, 0.045, 0.1], [0.2, 0.1, -0.5], '#e8b04a']] satisfies Part[]);
  layStairs(camp);
  for (const side of SIDES) lampPost(x + 1.6 * side, z + 8.8, side * (Math.PI / 2));
}
