/*
 * Builds the coffee, side and dining tables itself and takes the game table and the desk from
 * their own modules. Each builder adds its furniture first, in shades of the item's color. The
 * coffee and dining tables then stop if the item has slots, and otherwise lay out their default
 * books, mug, plates or flower.
 */
import { FACING_FRONT, type Part, repeatAtCorners } from '#rooms/themes/kit/parts.ts';
import type { Triple } from '#scene/pieces.ts';
import { BRASS_COLOR, shade } from '../../toolkit/colors.ts';
import type { PropFamily } from '../../toolkit/propToolkit.ts';
import { mugParts } from '../shelves/shelfProps.ts';
import { desk } from './desk.ts';
import { gameTable } from './gameTable.ts';

/**
 * Makes a cover and a slightly smaller block of pages. The pages are 6 mm lower than the cover at
 * top and bottom but just as deep, so the shift of 0.004 in z lets them stick out at the front.
 * Both boxes need the same turn to stay aligned.
 */
const bookParts = (
  [x, y, z]: Triple,
  [width, height, depth]: Triple,
  color: string,
  turn: number,
): readonly Part[] => [
  ['box', [width, height, depth], [x, y, z], color, { corner: 0.006, turn: [0, turn, 0] }],
  [
    'box',
    [width - 0.012, height - 0.012, depth],
    [x + 0.005, y, z + 0.004],
    '#f3e9d2',
    { turn: [0, turn, 0] },
  ],
];

/** Tables and the gaming desk. Things that the owner puts on them replace the default ones. */
export const tables: PropFamily = tools => {
  const { add, wooden } = tools;

  return {
    coffeeTable(group, { slots }, color) {
      add(group, wooden([['box', [1.2, 0.07, 0.7], [0, 0.42, 0], color, { corner: 0.03 }]]));
      tools.addLegs(group, [0.5, 0.25, 0.4], shade(color, 0.8));
      // Tests only whether slots is set, not what it holds, so even an empty list keeps the
      // default things away.
      if (slots) return;
      // Each book's y follows from the heights below it: the board ends at 0.455, the first book
      // at 0.495, the second at 0.535. Changing one height means moving everything above it.
      add(group, [
        ...bookParts([0.2, 0.475, 0], [0.25, 0.04, 0.18], '#c84b3c', 0.1),
        ...bookParts([0.2, 0.515, 0], [0.22, 0.04, 0.16], '#e9d9b8', -0.06),
        ...bookParts([0.2, 0.5525, 0], [0.2, 0.035, 0.15], '#2f5a52', 0.2),
        ...mugParts([-0.25, 0.505, -0.05], '#efe1c6'),
      ]);
    },
    sideTable(group, { frameColor }, color) {
      const top = frameColor ?? shade(color, 1.18);
      add(
        group,
        wooden([
          ['cylinder', [0.295, 0.29, 0.04], [0, 0.555, 0], top],
          ['cylinder', [0.26, 0.25, 0.03], [0, 0.52, 0], color],
          ...[0, 1, 2].map((leg): Part => {
            // Spreads three legs evenly on a circle of radius 0.17, a third of a turn apart. The
            // 0.5 only rotates the whole set.
            const angle = 0.5 + (leg * 2 * Math.PI) / 3;
            return [
              'cylinder',
              [0.022, 0.015, 0.5],
              [0.17 * Math.sin(angle), 0.25, 0.17 * Math.cos(angle)],
              color,
            ];
          }),
          ['cylinder', [0.2, 0.2, 0.02], [0, 0.2, 0], shade(color, 1.1)],
          ['cylinder', [0.045, 0.045, 0.006], [0, 0.575, 0], BRASS_COLOR],
        ]),
      );
    },
    diningTable(group, { slots }, color) {
      add(
        group,
        wooden([
          ['box', [1.6, 0.05, 0.9], [0, 0.76, 0], color, { corner: 0.02 }],
          ['box', [1.4, 0.07, 0.7], [0, 0.705, 0], shade(color, 0.8), { corner: 0.01 }],
          ...repeatAtCorners((left, front) => [
            'box',
            [0.07, 0.74, 0.07],
            [left * 0.72, 0.37, front * 0.37],
            shade(color, 0.8),
            { corner: 0.015 },
          ]),
        ]),
      );
      if (slots) return;
      // The board's top is at 0.785. The plates hover 1 mm above it, and the vase, 0.14 high
      // around 0.855, stands exactly on it.
      add(group, [
        ...repeatAtCorners((left, front) => [
          'cylinder',
          [0.11, 0.07, 0.014],
          [left * 0.45, 0.793, front * 0.22],
          '#f4f1ea',
        ]),
        ['cylinder', [0.05, 0.04, 0.14], [0, 0.855, 0], '#3f7f9f'],
        ['cylinder', [0.006, 0.006, 0.08], [0, 0.94, 0], '#4f7d4a'],
        ['ellipsoid', [0.07, 0.06, 0.07], [0, 0.985, 0], '#e05a7a', { soft: true }],
        ['ellipsoid', [0.025, 0.02, 0.025], [0, 1.035, 0], '#f2c14e', { turn: FACING_FRONT }],
      ]);
    },
    gameTable: gameTable(tools),
    desk: desk(tools),
  };
};
