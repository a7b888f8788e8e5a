/*
 * Builds the large cabinets of a living room: TV stand, piano, sideboard and wardrobe. A function
 * for each turns the item's colour into rows of boxes, with `shade` deriving lighter or darker
 * tones for tops, doors and panels, and the builders pass these rows to `add`. Details are layered
 * towards the front, each a few millimetres further out than the surface behind it, because faces
 * in the same plane would flicker.
 */
import type { Part } from '#rooms/themes/kit/parts.ts';
import { drawTvHomeScreen } from '#rooms/tv/screen/tvHomeScreen.ts';
import { SIDES } from '#scene/pieces.ts';
import { BRASS_COLOR, shade } from '../../toolkit/colors.ts';
import type { PropFamily } from '../../toolkit/propToolkit.ts';

/**
 * The white keys are one slab, 1.3 wide, that 12 dark lines divide into 13 keys of 0.1. Black keys
 * sit on the same lines, from -0.55 in steps of 0.1, but the filter leaves out 2, 6 and 9, which
 * gives the uneven groups of a real keyboard: 0 and 1, then 3, 4 and 5, then 7 and 8. Lines and
 * black keys must keep the same start and step.
 */
const pianoParts = (color: string): readonly Part[] => [
  ['box', [1.5, 0.95, 0.6], [0, 0.55, -0.03], color, { corner: 0.02 }],
  ['box', [1.54, 0.04, 0.64], [0, 1.05, 0], shade(color, 1.25), { corner: 0.012 }],
  ['box', [1.4, 0.06, 0.22], [0, 0.72, 0.28], color, { corner: 0.012 }],
  ['box', [1.3, 0.03, 0.18], [0, 0.77, 0.3], '#f4f1ea', { corner: 0.006 }],
  // The gaps between the white keys.
  ...Array.from(
    { length: 12 },
    (_, key): Part => ['box', [0.003, 0.004, 0.18], [-0.55 + 0.1 * key, 0.785, 0.302], '#9b958a'],
  ),
  ...Array.from({ length: 12 }, (_, key) => key)
    .filter(key => key % 7 !== 2 && key % 7 !== 6)
    .map(
      (key): Part => [
        'box',
        [0.04, 0.025, 0.1],
        [-0.55 + 0.1 * key, 0.795, 0.26],
        '#101010',
        { corner: 0.005 },
      ],
    ),
  ...SIDES.map(
    (side): Part => ['box', [0.08, 0.62, 0.1], [side * 0.65, 0.38, 0.32], color, { corner: 0.015 }],
  ),
  ['box', [0.5, 0.24, 0.015], [0, 0.92, 0.285], shade(color, 1.3), { corner: 0.006, turn: [-0.2, 0, 0] }],
  ...[-0.1, 0, 0.1].map(
    (x): Part => ['box', [0.035, 0.012, 0.1], [x, 0.1, 0.3], BRASS_COLOR, { corner: 0.005 }],
  ),
];

/**
 * The body begins at 0.46 - 0.375 = 0.085, so it floats until `sideboard` adds the legs. Three
 * doors of 0.42, placed 0.46 apart, leave gaps of 0.04.
 */
const sideboardParts = (color: string): readonly Part[] => [
  ['box', [1.4, 0.75, 0.45], [0, 0.46, 0], color, { corner: 0.015 }],
  ['box', [1.46, 0.04, 0.49], [0, 0.85, 0], shade(color, 0.85), { corner: 0.012 }],
  ...[-0.46, 0, 0.46].flatMap((x): Part[] => [
    ['box', [0.42, 0.6, 0.02], [x, 0.46, 0.23], shade(color, 1.12), { corner: 0.008 }],
    ['box', [0.02, 0.12, 0.02], [x + 0.14, 0.48, 0.25], BRASS_COLOR, { corner: 0.006 }],
  ]),
];

/**
 * The doors span 0.02 to 0.68 on their side, which leaves a gap of 0.04 in the middle, with the
 * handles close to it. From back to front come the body at 0.325, the doors at 0.345, the panels
 * at 0.354 and the handles at 0.38.
 */
const wardrobeParts = (color: string): readonly Part[] => [
  ['box', [1.4, 2.15, 0.65], [0, 1.08, 0], color, { corner: 0.03 }],
  ...SIDES.flatMap((side): Part[] => [
    ['box', [0.66, 1.95, 0.03], [side * 0.35, 1.1, 0.33], shade(color, 1.15), { corner: 0.012 }],
    ['box', [0.5, 0.8, 0.012], [side * 0.35, 1.58, 0.348], shade(color, 1.28), { corner: 0.005 }],
    ['box', [0.5, 0.8, 0.012], [side * 0.35, 0.62, 0.348], shade(color, 1.28), { corner: 0.005 }],
    ['box', [0.03, 0.22, 0.04], [side * 0.05, 1.15, 0.36], BRASS_COLOR, { corner: 0.012 }],
  ]),
];

/**
 * The last three rows are the television's foot, neck and case. The console's top is at 0.53,
 * where foot and neck begin, and the case's front is at z -0.03.
 */
const consoleParts = (color: string): readonly Part[] => [
  ['box', [1.6, 0.5, 0.45], [0, 0.28, 0], color, { corner: 0.02 }],
  ...SIDES.flatMap((side): Part[] => [
    ['box', [0.74, 0.38, 0.02], [side * 0.4, 0.3, 0.23], shade(color, 1.15), { corner: 0.008 }],
    ['box', [0.02, 0.12, 0.02], [side * 0.1, 0.3, 0.25], BRASS_COLOR, { corner: 0.006 }],
  ]),
  ['box', [0.4, 0.012, 0.2], [0, 0.536, -0.05], '#101216', { corner: 0.005 }],
  ['box', [0.1, 0.12, 0.05], [0, 0.59, -0.05], '#101216'],
  ['box', [1.1, 0.64, 0.04], [0, 0.95, -0.05], '#101216', { corner: 0.012 }],
];

export const livingRoom: PropFamily = tools => {
  const { add, painted, unlit, wooden } = tools;
  return {
    tvStand(group, _item, color) {
      // The picture depends on nothing in the item, so one fixed name is enough for all TV stands.
      // Its 512 by 288 pixels have the same 16:9 ratio as the 1.04 by 0.585 plane, which keeps it
      // undistorted. The plane lies 0.0015 in front of the case, and moving one means moving the
      // other.
      const screen = painted('television', [512, 288], context => drawTvHomeScreen(context, 512, 288, 2, ''));
      add(group, [
        ...wooden(consoleParts(color)),
        ['plane', [1.04, 0.585], [0, 0.95, -0.0285], unlit({ map: screen })],
      ]);
    },
    piano: (group, _item, color) => void add(group, pianoParts(color)),
    sideboard(group, _item, color) {
      add(group, wooden(sideboardParts(color)));
      tools.addLegs(group, [0.62, 0.17, 0.09], '#2a2018');
    },
    wardrobe: (group, _item, color) => void add(group, wooden(wardrobeParts(color))),
  };
};
