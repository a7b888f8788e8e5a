/*
 * Assembles the stage from a list of parts in one group, then adds string lights, a lantern,
 * colliders and a ground shadow. The parts and the lantern have positions relative to the group at
 * (x, z). The lights, colliders and shadow are not put in that group, so their positions include x
 * and z themselves.
 */
import { CAMPFIRE_PLATFORM } from '#rules/rooms/campfire.ts';
import { SIDES } from '#scene/pieces.ts';
import type { Part } from '../../kit/parts.ts';
import { type CampPieces, DARK_WOOD, LIGHT_WOOD, WOOD } from './pieces.ts';

const POSTS = [-2.3, 0, 2.3];

export function buildStage({ kit, add, place, shadow, lantern, lights }: CampPieces): void {
  const { x, z, width, depth, height } = CAMPFIRE_PLATFORM;
  const stage = place(x, z);
  // The posts are 2.7 long and centred at height + 1.35, so they stand on top of the platform.
  // Beams and rafters have fixed heights instead, so a change of `height` moves the posts but not
  // the roof. The rafters' undersides at 2.975 sink slightly into the beams, whose tops are at
  // 2.98.
  add(stage, [
    ['box', [width, height, depth], [0, height / 2, 0], WOOD, { corner: 0.03 }],
    ...Array.from(
      { length: 9 },
      (_, line): Part => ['box', [width - 0.06, 0.012, 0.02], [0, height, (line - 4) * 0.34], DARK_WOOD],
    ),
    ...POSTS.flatMap(at =>
      SIDES.map(
        (side): Part => [
          'box',
          [0.14, 2.7, 0.14],
          [at, height + 1.35, side * 1.5],
          DARK_WOOD,
          { corner: 0.03 },
        ],
      ),
    ),
    ...SIDES.map(
      (side): Part => ['box', [5.2, 0.16, 0.14], [0, 2.9, side * 1.5], DARK_WOOD, { corner: 0.03 }],
    ),
    ...Array.from(
      { length: 8 },
      (_, rafter): Part => [
        'box',
        [0.08, 0.11, 3.7],
        [(rafter - 3.5) * 0.68, 3.03, 0],
        WOOD,
        { corner: 0.02 },
      ],
    ),
    ['box', [5, 0.08, 0.1], [0, 1.1, -1.5], WOOD, { corner: 0.02 }],
    ['box', [5, 0.06, 0.06], [0, 0.65, -1.5], WOOD, { corner: 0.02 }],
    // Each bench has space for two people.
    ...[0.55, -0.75].flatMap((at): Part[] => [
      ['box', [2.2, 0.08, 0.4], [0, height + 0.4, at], LIGHT_WOOD, { corner: 0.03 }],
      ...SIDES.map(
        (side): Part => [
          'box',
          [0.08, 0.38, 0.34],
          [side * 0.9, height + 0.19, at],
          DARK_WOOD,
          { corner: 0.02 },
        ],
      ),
    ]),
    // Vines on the beam.
    ...[-2.1, -1.2, -0.1, 1.1, 2].flatMap((at, vine): Part[] =>
      Array.from(
        { length: 5 + (vine % 3) },
        (_, leaf): Part => [
          'ellipsoid',
          [0.07, 0.1, 0.05],
          [at + 0.05 * Math.sin(2 * leaf + vine), 2.86 - 0.15 * leaf, 1.56],
          leaf % 2 ? '#3f6e4c' : '#5d8f55',
          { turn: [0, leaf, 0.5 * Math.cos(3 * leaf)] },
        ],
      ),
    ),
  ]);
  for (const at of [-1.8, -0.6, 0.6, 1.8])
    lights.hang({ from: [x + at, 2.85, z - 1.5], to: [x + at, 2.85, z + 1.5], sag: 0.3, spacing: 0.5 });
  lantern(stage, [1.9, height, 1.25]);
  for (const post of POSTS)
    for (const side of SIDES) kit.collider([0.3, 3, 0.3], [x + post, 1.5, z + side * 1.5]);
  // One block for the railing at z - 1.5. The opposite side stays open between its posts.
  kit.collider([5, 1.2, 0.3], [x, 0.6, z - 1.5]);
  shadow(x, z, width + 1, depth + 1);
}
