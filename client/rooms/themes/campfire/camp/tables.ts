/*
 * Furnishes the places with tables: game tables with stools, and a picnic table with benches. Both
 * builders put the parts in groups with positions relative to the table, and then add colliders,
 * shadows, poles and strings of lights in room coordinates. The light strings end slightly below
 * the height passed to the poles, so the two numbers must change together. The loose things on a
 * game table go in a separate named group, so that other code can find them without touching the
 * table itself.
 */
import {
  CAMPFIRE_PICNIC_SPOT,
  CAMPFIRE_SEATS,
  CAMPFIRE_TABLE_CENTRES,
  CAMPFIRE_TABLE_SIZE,
} from '#rules/rooms/campfire.ts';
import { mirrorList, SIDES } from '#scene/pieces.ts';
import type { Part } from '../../kit/parts.ts';
import { getTableDecorName } from '../../kit/tableDecor.ts';
import { type CampPieces, DARK_WOOD, LIGHT_WOOD, WOOD } from './pieces.ts';

/** Builds the tables for games. Their decoration is hidden while a board is on them. */
export function buildGameTables({ kit, add, place, shadow, stool, pole, lights }: CampPieces): void {
  const size = CAMPFIRE_TABLE_SIZE;
  for (const [table, { x, z }] of CAMPFIRE_TABLE_CENTRES.entries()) {
    // The heights build on each other: the legs end at 0.76, where the wood begins, and the green
    // cloth's top is at 0.865. The decoration further down rests on that value, for example the
    // sheet with its centre at 0.875 and a thickness of 0.02.
    add(place(x, z), [
      ['box', [size, 0.08, size], [0, 0.8, 0], WOOD, { corner: 0.03 }],
      ['box', [size - 0.18, 0.02, size - 0.18], [0, 0.855, 0], '#2f7a45', { corner: 0.008, soft: true }],
      ...mirrorList(side =>
        SIDES.map((end): Part => ['cylinder', [0.06, 0.07, 0.76], [side * 0.7, 0.38, end * 0.7], DARK_WOOD]),
      ),
    ]);
    const decor = place(x, z);
    decor.name = getTableDecorName(table);
    add(decor, [
      ['box', [0.3, 0.02, 0.4], [-0.3, 0.875, 0.15], '#fbf1df', { corner: 0.006, turn: [0, 0.25, 0] }],
      ['box', [0.3, 0.024, 0.05], [-0.35, 0.877, -0.03], '#c8503c', { corner: 0.006, turn: [0, 0.25, 0] }],
      ...['#e8524a', '#3d7bd6', '#f2c14e'].map(
        (color, chip): Part => [
          'cylinder',
          [0.05, 0.05, 0.02],
          [0.34 + 0.07 * chip, 0.876, -0.25 + 0.11 * (chip % 2)],
          color,
        ],
      ),
    ]);
    kit.collider([size, 0.9, size], [x, 0.45, z]);
    shadow(x, z, 2.6);

    // There is no pole behind the seats, because it would block the camera's view.
    const [west, east, south] = [
      [x - 2.5, 3.2, z - 2.5],
      [x + 3.6, 3.2, z - 1.5],
      [x + 2.5, 3.2, z + 2.5],
    ] as const;
    for (const [poleX, , poleZ] of [west, east, south]) pole(poleX, poleZ, 3.3);
    lights.hang({ from: west, to: east, sag: 0.4 });
    lights.hang({ from: east, to: south, sag: 0.4 });
  }
  // Seats 12 to 17 get stools, once for all tables. The seats from 18 on belong to the chairs of
  // the tent camp.
  for (const [x, z] of CAMPFIRE_SEATS.slice(12, 18)) stool(x, z);
}

export function buildPicnic({ kit, add, place, shadow, lantern, pole, lights }: CampPieces): void {
  const { x, z } = CAMPFIRE_PICNIC_SPOT;
  const table = place(x, z);
  // Each leg is turned so that its foot points outwards. For end = 1, the top is near z = 0.2 and
  // the foot near z = 0.77. The crossbars end at 0.405, exactly where the benches begin.
  add(table, [
    ['box', [2.1, 0.07, 0.85], [0, 0.76, 0], WOOD, { corner: 0.03 }],
    ...mirrorList((side): Part[] => [
      ['box', [2.1, 0.07, 0.34], [0, 0.44, side * 0.8], WOOD, { corner: 0.03 }],
      ['box', [0.09, 0.07, 1.9], [side * 0.78, 0.37, 0], DARK_WOOD, { corner: 0.02 }],
      ...SIDES.map(
        (end): Part => [
          'box',
          [0.09, 0.98, 0.09],
          [side * 0.78, 0.38, end * 0.48],
          DARK_WOOD,
          { corner: 0.02, turn: [-end * 0.62, 0, 0] },
        ],
      ),
    ]),
    // A basket with a cloth in it.
    ['cylinder', [0.2, 0.15, 0.2], [-0.55, 0.9, 0.05], '#b98257'],
    ['ellipsoid', [0.18, 0.06, 0.18], [-0.55, 1, 0.05], '#c23b3b', { soft: true }],
    ['ring', [0.19, 0.014, Math.PI], [-0.55, 1, 0.05], LIGHT_WOOD],
  ]);
  // 0.795 is the top of the table: 0.76 plus half of its thickness of 0.07.
  lantern(table, [0.5, 0.795, 0]);
  kit.collider([2.1, 0.8, 0.85], [x, 0.4, z]);
  shadow(x, z, 3, 2.6);

  const poles = [
    [x - 2.6, z - 2],
    [x + 2.6, z - 2],
    [x + 2.2, z + 2.6],
  ] as const;
  for (const spot of poles) pole(...spot, 3.1);
  const [west, east, south] = poles.map(([poleX, poleZ]) => [poleX, 3, poleZ] as const);
  // Satisfies the type checker, because `map` loses the fixed length of `poles`. With three poles,
  // it doesn't return here.
  if (!west || !east || !south) return;
  lights.hang({ from: west, to: south, sag: 0.4 });
  lights.hang({ from: south, to: east, sag: 0.4 });
}
