/*
 * Builds the bathroom pieces as lists of parts measured from the floor, with the front towards
 * positive z. The list functions depend on nothing but the colour, and the family hands their
 * results to the toolkit. Parts that need a toolkit material, such as the glass panes and the
 * glowing display, are added in the family itself. The tub and the washbasin borrow their taps
 * from the kitchen.
 */
import { FACING_FRONT, type Part } from '#rooms/themes/kit/parts.ts';
import { SIDES } from '#scene/pieces.ts';
import { PILE } from '../../floorLayers.ts';
import { FIXTURE_METAL_COLOR as METAL, shade } from '../../toolkit/colors.ts';
import type { PropFamily } from '../../toolkit/propToolkit.ts';
import { tapParts } from './kitchen.ts';

/**
 * The x and z of each foam patch, placed at 0.45 so that it floats half sunk in water whose
 * surface is at 0.44.
 */
const FOAM = [
  [-0.3, 0.05],
  [-0.1, -0.1],
  [0.2, 0.08],
  [0.35, -0.05],
  [0, 0.15],
] as const;

/**
 * Four walls with their rim at 0.58 stand around a solid bottom, so the water is just a thin slab
 * between them. The tap's foot at 0.57 is slightly sunk into the back rim, and its outlet at z
 * -0.34 + 0.14 - 0.02 = -0.22 clears the wall's inner face at -0.28.
 */
const bathtubParts = (color: string): readonly Part[] => [
  ...SIDES.flatMap((side): Part[] => [
    ['box', [1.7, 0.56, 0.12], [0, 0.3, side * 0.34], color, { corner: 0.055 }],
    ['box', [0.14, 0.56, 0.72], [side * 0.78, 0.3, 0], color, { corner: 0.055 }],
  ]),
  ['box', [1.62, 0.2, 0.74], [0, 0.12, 0], color, { corner: 0.05 }],
  ['box', [1.44, 0.02, 0.58], [0, 0.43, 0], '#8fd3e6'],
  ...FOAM.map(([x, z]): Part => ['ellipsoid', [0.1, 0.035, 0.08], [x, 0.45, z], '#ffffff', { soft: true }]),
  // A rubber duck.
  ['ellipsoid', [0.045, 0.032, 0.035], [0.1, 0.465, -0.02], '#f5c83a'],
  ['ellipsoid', [0.026, 0.026, 0.024], [0.13, 0.508, -0.02], '#f5c83a'],
  ['ellipsoid', [0.014, 0.006, 0.012], [0.158, 0.504, -0.02], '#e8742c'],
  ...tapParts([0.5, 0.57, -0.34], 0.2, 0.14),
];

/**
 * The cistern ends at 0.82, its cover starts at 0.815 and the button at 0.844, so the pieces
 * overlap a little and leave no gaps. The upright lid is tilted by -0.1 to lean back against the
 * cistern.
 */
const toiletParts = (color: string): readonly Part[] => [
  ['box', [0.4, 0.4, 0.2], [0, 0.62, -0.25], color, { corner: 0.04 }],
  ['box', [0.42, 0.03, 0.22], [0, 0.83, -0.25], color, { corner: 0.012 }],
  ['cylinder', [0.025, 0.025, 0.012], [0, 0.85, -0.25], METAL],
  ['cylinder', [0.12, 0.15, 0.38], [0, 0.19, -0.05], color],
  ['ellipsoid', [0.19, 0.12, 0.27], [0, 0.4, 0.05], color],
  ['ellipsoid', [0.2, 0.025, 0.27], [0, 0.455, 0.07], '#f7f8fa'],
  ['ellipsoid', [0.12, 0.012, 0.18], [0, 0.475, 0.08], '#9fb3bc'],
  ['box', [0.34, 0.36, 0.025], [0, 0.64, -0.125], '#f7f8fa', { corner: 0.011, turn: [-0.1, 0, 0] }],
];

/**
 * The basin is solid with its top at 0.86. The water is a flat ellipsoid centred just above that,
 * so only its upper half shows, and the drain lies on its highest point.
 */
const washbasinParts = (color: string): readonly Part[] => [
  ['cylinder', [0.07, 0.09, 0.74], [0, 0.37, -0.1], color],
  ['box', [0.65, 0.14, 0.5], [0, 0.79, 0], color, { corner: 0.055 }],
  ['ellipsoid', [0.25, 0.012, 0.17], [0, 0.861, 0.03], '#cfe0e6'],
  ['cylinder', [0.018, 0.018, 0.006], [0, 0.874, 0.03], METAL],
  ...tapParts([0, 0.86, -0.18], 0.12, 0.11),
  ['box', [0.08, 0.025, 0.055], [0.24, 0.87, -0.12], '#f2a3b8', { corner: 0.011 }],
];

/**
 * The back left corner has no post; the shower pipe rises near it.
 */
const POSTS = [
  [-0.47, 0.47],
  [0.47, 0.47],
  [0.47, -0.47],
] as const;

/**
 * The posts start on the tray at 0.06 and end at 2.16, flush with the two top rails. The arm runs
 * forward from the pipe to about z -0.2, where the head hangs below it.
 */
const showerParts = (color: string): readonly Part[] => [
  ['box', [0.95, 0.06, 0.95], [0, 0.03, 0], color, { corner: 0.02 }],
  ['cylinder', [0.06, 0.06, 0.006], [0, 0.063, 0], '#8f979f'],
  ...POSTS.map(([x, z]): Part => ['box', [0.04, 2.1, 0.04], [x, 1.11, z], METAL, { corner: 0.01 }]),
  ['box', [0.95, 0.04, 0.04], [0, 2.14, 0.47], METAL, { corner: 0.01 }],
  ['box', [0.04, 0.04, 0.95], [0.47, 2.14, 0], METAL, { corner: 0.01 }],
  ['cylinder', [0.015, 0.015, 2.1], [-0.4, 1.1, -0.44], METAL],
  ['box', [0.02, 0.02, 0.25], [-0.4, 2.15, -0.32], METAL],
  ['cylinder', [0.09, 0.09, 0.02], [-0.4, 2.12, -0.2], METAL],
  ['cylinder', [0.03, 0.03, 0.04], [-0.4, 1.1, -0.41], METAL, { turn: FACING_FRONT }],
];

/**
 * The door is built up in layers from the body's front at 0.31: metal disc to 0.33, dark disc to
 * 0.336. The laundry bulges out to about 0.35, because behind the opaque dark disc it would be
 * hidden.
 */
const washingMachineParts = (color: string): readonly Part[] => [
  ['box', [0.65, 0.88, 0.62], [0, 0.44, 0], color, { corner: 0.03 }],
  ['box', [0.6, 0.1, 0.02], [0, 0.8, 0.315], shade(color, 0.85), { corner: 0.008 }],
  ['cylinder', [0.025, 0.028, 0.03], [-0.2, 0.8, 0.335], METAL, { turn: FACING_FRONT }],
  ['cylinder', [0.23, 0.23, 0.03], [0, 0.42, 0.315], METAL, { turn: FACING_FRONT }],
  ['ring', [0.21, 0.018], [0, 0.42, 0.335], shade(METAL, 1.3)],
  ['cylinder', [0.19, 0.19, 0.012], [0, 0.42, 0.33], '#2c3e4a', { turn: FACING_FRONT }],
  ['ellipsoid', [0.15, 0.07, 0.02], [0.01, 0.34, 0.33], '#c4704a', { soft: true }],
  ['ellipsoid', [0.08, 0.05, 0.02], [-0.06, 0.38, 0.332], '#efe1c6', { soft: true }],
];

export const bathroom: PropFamily = ({ add, clearGlassMaterial: glass, neon }) => ({
  bathtub: (group, _item, color) => void add(group, bathtubParts(color)),
  toilet: (group, _item, color) => void add(group, toiletParts(color)),
  bathroomSink: (group, _item, color) => void add(group, washbasinParts(color)),
  // The panes are 0.9 wide, exactly the space between the posts' inner edges at -0.45 and 0.45.
  // They cover only the front and the right side.
  shower(group, _item, color) {
    add(group, [
      ...showerParts(color),
      ['box', [0.9, 2, 0.012], [0, 1.1, 0.47], glass],
      ['box', [0.012, 2, 0.9], [0.47, 1.1, 0], glass],
    ]);
  },
  // The display's back touches the control panel's face at 0.325, so its whole thickness of 0.004
  // stands out.
  washingMachine(group, _item, color) {
    add(group, [
      ...washingMachineParts(color),
      ['box', [0.1, 0.04, 0.004], [0.15, 0.8, 0.327], neon('#46d3a8')],
    ]);
  },
  // The stripes end at 0.012 + 0.011 = 0.023, so a PILE.flat above 0.022 would bury them in the
  // mat.
  bathMat(group, _item, color) {
    add(group, [
      ['box', [0.9, PILE.flat, 0.6], [0, 0.012, 0], color, { corner: 0.009, soft: true }],
      ...SIDES.map(
        (side): Part => [
          'box',
          [0.84, 0.021, 0.08],
          [0, 0.0125, side * 0.15],
          shade(color, 1.3),
          { soft: true },
        ],
      ),
    ]);
  },
});
