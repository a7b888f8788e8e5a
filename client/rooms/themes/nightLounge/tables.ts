/*
 * Places the lounge's tables and the things on them: a coffee table with a plant and three books,
 * a side table with a candle, and a card table. The two round tables share one builder, and the
 * plant builder is exported for use elsewhere. Things on a table are placed in room coordinates,
 * with heights chosen to match its top, so a change to a table's height must be repeated in them.
 */
import { NIGHT_LOUNGE_CARD_TABLE, NIGHT_LOUNGE_SIDE_TABLE } from '#rules/rooms/nightLounge.ts';
import { SIDES } from '#scene/pieces.ts';
import { addLegs } from '../kit/furnishings/legs.ts';
import { addStemPlant } from '../kit/furnishings/stemPlant.ts';
import type { RoomKit } from '../kit/roomKit.ts';

/** The centre between the four sofas. */
export const COFFEE_TABLE = { x: -0.7, z: 0 } as const;

export function placeNightPlant(kit: RoomKit, x: number, z: number, scale: number, y = 0): void {
  const group = kit.group(x, z, 0, y);
  // Scales the plant but not its position, so `x`, `z` and `y` stay in room units. At a scale of
  // 0.28, a measure of 0.4 becomes 0.112.
  group.scale.setScalar(scale);
  addStemPlant(kit, group, {
    pot: [0.23, 0.17, 0.4],
    potColor: '#a97256',
    soilColor: '#46372a',
    stems: 7,
    step: 0.25,
    stemOut: 0.08,
    leafOut: 0.23,
    lean: 0.2,
    leaf: [0.13, 0.33, 0.065],
    leafUp: 0.3,
    stemColor: '#57704b',
    leafColors: ['#31795e', '#4d8c65'],
  });
}

function placeRoundTable(kit: RoomKit, x: number, z: number, radius: number): void {
  const table = kit.group(x, z, 0);
  kit.cylinder(radius, radius - 0.025, 0.12, [0, 0.78, 0], '#d4c2b2', table).scale.z = 0.82;
  const legs = kit.group(x, z, 0);
  // The legs have their own group so that this scale leaves the top alone. It brings them closer
  // together in depth: for a radius of 0.95 they reach 0.589 along x, but 0.475 along z.
  legs.scale.z = 0.5 / 0.62;
  addLegs(kit, legs, {
    count: 3,
    leg: [0.055, 0.085, 0.68],
    distance: 0.62 * radius,
    height: 0.37,
    color: '#72482f',
  });
  kit.collider([1.7 * radius, 0.83, 1.3 * radius], [x, 0.42, z]);
  kit.contactShadow(x, z, 3 * radius, 2.5 * radius);
}

function placeCardTable(kit: RoomKit): void {
  const { x, z, width, height } = NIGHT_LOUNGE_CARD_TABLE;
  kit.box([width, 0.12, width], [x, 0.86, z], '#9b7147', 0.035);
  // The top ends at 0.92 and the underside of the felt lies at 0.921, so the two faces don't
  // coincide and flicker. The felt and the legs have fixed measures and don't follow `width`.
  kit.box([1.48, 0.018, 1.48], [x, 0.93, z], '#326b51', 0.025);
  for (const side of SIDES)
    for (const end of SIDES)
      kit.cylinder(0.065, 0.075, 0.8, [x + side * 0.61, 0.4, z + end * 0.61], '#9b7147');
  kit.collider([width, height, width], [x, 0.47, z]);
}

export function placeNightTables(kit: RoomKit): void {
  placeRoundTable(kit, COFFEE_TABLE.x, COFFEE_TABLE.z, 0.95);
  // The plant and the books have their own coordinates, so they stay behind if `COFFEE_TABLE`
  // moves.
  placeNightPlant(kit, -0.3, 0.12, 0.28, 0.85);
  for (const [book, cover] of ['#b84c42', '#e1c3a0', '#c79543'].entries()) {
    // The books lie at heights of 0.88, 0.955 and 1.03. Each is about 0.066 thick, so the step of
    // 0.075 keeps them from overlapping. The middle one is turned the other way.
    const stack = kit.group(-1, -0.15, book === 1 ? 0.14 : -0.1, 0.88 + 0.075 * book);
    for (const side of SIDES) kit.box([0.55, 0.014, 0.38], [0, side * 0.026, 0], cover, 0.006, stack);
    kit.box([0.016, 0.065, 0.38], [-0.268, 0, 0], cover, 0.006, stack);
    kit.box([0.53, 0.038, 0.35], [0, 0, 0], '#e5d7bd', 0, stack);
  }

  const { x, z } = NIGHT_LOUNGE_SIDE_TABLE;
  placeRoundTable(kit, x, z, 0.8);
  kit.cylinder(0.17, 0.19, 0.3, [x, 1, z], '#d7a882');
  kit.ellipsoid([x, 1.2, z], [0.04, 0.075, 0.04], '#ffdb91', undefined, false, true);
  placeCardTable(kit);
}
