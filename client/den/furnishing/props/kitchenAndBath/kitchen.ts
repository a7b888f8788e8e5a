/*
 * Builds the kitchen pieces as lists of parts standing on the floor, with the front towards
 * positive z. Each list depends only on the chosen colour, with shades of it setting doors and
 * panels apart from the body. The sink is the counter with a basin laid on top, so changes to the
 * counter reach both. A tap is described by its foot, which lets the sink and the bathroom pieces
 * place it by passing the height of their own surface.
 */
import { FACING_FRONT, LYING_ACROSS, type Part, repeatAtCorners } from '#rooms/themes/kit/parts.ts';
import { SIDES, type Triple } from '#scene/pieces.ts';
import { BRASS_COLOR, FIXTURE_METAL_COLOR as METAL, shade } from '../../toolkit/colors.ts';
import type { PropFamily } from '../../toolkit/propToolkit.ts';

/** A tap: a vertical pipe with a spout towards the front. */
export const tapParts = ([x, y, z]: Triple, rise: number, reach: number): readonly Part[] => [
  ['cylinder', [0.012, 0.012, rise], [x, y + rise / 2, z], METAL],
  ['box', [0.02, 0.02, reach], [x, y + rise, z + reach / 2 - 0.01], METAL, { corner: 0.008 }],
  ['cylinder', [0.008, 0.008, 0.03], [x, y + rise - 0.02, z + reach - 0.02], METAL],
  ['cylinder', [0.018, 0.02, 0.012], [x, y + 0.006, z], METAL],
];

/**
 * The darker plinth ends at z 0.25 while the body reaches 0.31, which leaves a recess for the
 * feet. The worktop's upper face is at 0.88 + 0.02 = 0.9, and the sink's heights rely on it.
 */
const counterParts = (color: string): readonly Part[] => [
  ['box', [1.2, 0.78, 0.62], [0, 0.47, 0], color, { corner: 0.015 }],
  ['box', [1.18, 0.1, 0.54], [0, 0.05, -0.02], shade(color, 0.35)],
  ['box', [1.24, 0.04, 0.66], [0, 0.88, 0.01], '#3b3a3a', { corner: 0.012 }],
  ...SIDES.flatMap((side): Part[] => [
    ['box', [0.56, 0.7, 0.02], [side * 0.3, 0.47, 0.32], shade(color, 0.95), { corner: 0.008 }],
    ['box', [0.44, 0.56, 0.008], [side * 0.3, 0.45, 0.332], shade(color, 0.88), { corner: 0.003 }],
    ['box', [0.1, 0.02, 0.025], [side * 0.1, 0.78, 0.342], METAL, { corner: 0.006 }],
  ]),
];

/**
 * The hob's surface is at 0.915, and the four plates and their red rings are stacked on it in
 * small steps. Above, the hood ends at 1.71 and the duct starts there: 2.555 - 0.845 = 1.71,
 * reaching up to 3.4.
 */
const stoveParts = (color: string): readonly Part[] => [
  ['box', [0.75, 0.88, 0.62], [0, 0.44, 0], color, { corner: 0.015 }],
  ['box', [0.75, 0.03, 0.62], [0, 0.9, 0], '#1b1b1e', { corner: 0.008 }],
  ...SIDES.flatMap(side =>
    [-0.12, 0.14].flatMap((z): Part[] => [
      ['cylinder', [0.09, 0.09, 0.008], [side * 0.18, 0.919, z], '#2f3238'],
      ['ring', [0.07, 0.004], [side * 0.18, 0.924, z], '#a8462c', { turn: FACING_FRONT }],
    ]),
  ),
  ['box', [0.64, 0.5, 0.02], [0, 0.4, 0.32], '#2a2d33', { corner: 0.01 }],
  ['box', [0.5, 0.28, 0.008], [0, 0.4, 0.332], '#14161a', { corner: 0.003 }],
  ['cylinder', [0.012, 0.012, 0.6], [0, 0.69, 0.35], METAL, { turn: LYING_ACROSS }],
  ...[-0.27, -0.09, 0.09, 0.27].flatMap((x): Part[] => [
    ['cylinder', [0.025, 0.028, 0.03], [x, 0.81, 0.325], METAL, { turn: FACING_FRONT }],
    ['box', [0.005, 0.022, 0.004], [x, 0.816, 0.342], '#2a2d33'],
  ]),
  ['box', [0.75, 0.12, 0.5], [0, 1.65, -0.06], METAL, { corner: 0.02 }],
  ['box', [0.7, 0.01, 0.44], [0, 1.588, -0.06], '#4a4f57'],
  ['box', [0.3, 1.69, 0.28], [0, 2.555, -0.17], METAL, { corner: 0.01 }],
];

/**
 * The body is one block, and the dark strip at 1.3 makes it look like two doors. The handles keep
 * clear of it, from 1.35 to 1.75 above and from 0.55 to 1.15 below. The notes sit just in front of
 * the face at 0.375, with the magnets in front of them.
 */
const fridgeParts = (color: string): readonly Part[] => [
  ['box', [0.85, 1.85, 0.75], [0, 0.93, 0], color, { corner: 0.04 }],
  ['box', [0.83, 0.012, 0.02], [0, 1.3, 0.369], shade(color, 0.45)],
  ['box', [0.025, 0.4, 0.03], [0.34, 1.55, 0.395], shade(color, 0.6), { corner: 0.01 }],
  ['box', [0.025, 0.6, 0.03], [0.34, 0.85, 0.395], shade(color, 0.6), { corner: 0.01 }],
  ['box', [0.1, 0.1, 0.004], [-0.2, 1.55, 0.378], '#e8c34a', { turn: [0, 0, 0.08] }],
  ['box', [0.08, 0.12, 0.004], [-0.05, 1.5, 0.378], '#d9534f', { turn: [0, 0, -0.06] }],
  ['cylinder', [0.012, 0.012, 0.008], [-0.2, 1.59, 0.382], '#2e86de', { turn: FACING_FRONT }],
  ['cylinder', [0.012, 0.012, 0.008], [-0.05, 1.55, 0.382], '#f4f1ea', { turn: FACING_FRONT }],
];

/**
 * Each layer towards the front is lighter, with factors 1, 1.12 and 1.24, so doors and panels
 * stand out from the body. The doors' inner edges at 0.01 on either side leave a gap of 0.02, and
 * the knobs fall between the upper and lower panels.
 */
const pantryParts = (color: string): readonly Part[] => [
  ['box', [0.9, 2.2, 0.6], [0, 1.1, 0], color, { corner: 0.02 }],
  ...SIDES.flatMap((side): Part[] => [
    ['box', [0.42, 2, 0.02], [side * 0.22, 1.1, 0.31], shade(color, 1.12), { corner: 0.008 }],
    ...[1.6, 0.6].map(
      (y): Part => [
        'box',
        [0.31, 0.86, 0.01],
        [side * 0.22, y, 0.322],
        shade(color, 1.24),
        { corner: 0.004 },
      ],
    ),
    ['ellipsoid', [0.02, 0.02, 0.02], [side * 0.06, 1.1, 0.34], BRASS_COLOR],
  ]),
];

/**
 * Fronts 0.42 wide at steps of 0.5 leave gaps of 0.08. The worktop's surface is at 0.905, where
 * the chopping board lies. The fruit reaches down to about 0.96, below the bowl's top at 0.98, so
 * it looks as if it lies inside the solid bowl.
 */
const islandParts = (color: string): readonly Part[] => [
  ['box', [1.5, 0.86, 0.7], [0, 0.43, 0], color, { corner: 0.015 }],
  ['box', [1.6, 0.05, 0.8], [0, 0.88, 0], '#e8e6e1', { corner: 0.018 }],
  ...[-0.5, 0, 0.5].flatMap((x): Part[] => [
    ['box', [0.42, 0.6, 0.02], [x, 0.45, 0.36], shade(color, 1.1), { corner: 0.008 }],
    ['box', [0.1, 0.016, 0.02], [x, 0.7, 0.38], METAL, { corner: 0.006 }],
  ]),
  ['cylinder', [0.14, 0.08, 0.07], [0.4, 0.945, 0], '#c9b48a'],
  ['ellipsoid', [0.05, 0.05, 0.05], [0.37, 1.01, 0.03], '#c0392b'],
  ['ellipsoid', [0.05, 0.05, 0.05], [0.44, 1.01, -0.03], '#6fae3a'],
  ['ellipsoid', [0.045, 0.045, 0.045], [0.35, 1, -0.05], '#e8a33a'],
  ['box', [0.3, 0.018, 0.2], [-0.4, 0.914, 0.05], '#b9854f', { corner: 0.006, turn: [0, 0.2, 0] }],
];

/**
 * Only the pantry's list passes through the toolkit's wooden helper before it is added; the others
 * go in as they are.
 */
export const kitchen: PropFamily = ({ add, wooden }) => ({
  kitchenCounter: (group, _item, color) => void add(group, counterParts(color)),
  // Nothing is cut out of the worktop. The steel rim, the darker basin and the drain end at 0.906,
  // 0.909 and 0.913, each a little higher than the last, so their faces do not coincide and
  // flicker. The tap's outlet at z -0.2 + 0.18 - 0.02 = -0.04 is over the basin, which spans -0.13
  // to 0.19.
  kitchenSink(group, _item, color) {
    add(group, [
      ...counterParts(color),
      ['box', [0.62, 0.012, 0.4], [0, 0.9, 0.03], '#8f979f', { corner: 0.005 }],
      ['box', [0.54, 0.006, 0.32], [0, 0.906, 0.03], '#5d646c'],
      ['cylinder', [0.025, 0.025, 0.004], [0, 0.911, 0.03], '#2f3238'],
      ...tapParts([0, 0.9, -0.2], 0.26, 0.18),
    ]);
  },
  stove: (group, _item, color) => void add(group, stoveParts(color)),
  // The body starts 0.005 above the floor, and the four feet, 0.02 high, fill that gap and reach
  // slightly into it.
  fridge(group, _item, color) {
    add(group, [
      ...fridgeParts(color),
      ...repeatAtCorners((left, front) => [
        'cylinder',
        [0.03, 0.03, 0.02],
        [left * 0.36, 0.01, front * 0.3],
        '#2a2d33',
      ]),
    ]);
  },
  pantry: (group, _item, color) => void add(group, wooden(pantryParts(color))),
  kitchenIsland: (group, _item, color) => void add(group, islandParts(color)),
});
