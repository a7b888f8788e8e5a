/*
 * Assembles a brick fireplace and a stone-ringed fire pit out of part tuples, then sets a burning
 * log fire in each. The fixed lists of masonry, ornaments and tools are built once when the module
 * loads and reused, while the bricks are laid again for each fireplace because they depend on its
 * colour and on the random source. One call of the family creates one set of log fires, so its
 * fireplaces and pits share the same lazily made fire materials.
 */
import { LYING_ACROSS, type Part } from '#rooms/themes/kit/parts.ts';
import { SIDES } from '#scene/pieces.ts';
import { BRASS_COLOR, mixColors, shade } from '../../toolkit/colors.ts';
import type { PropFamily } from '../../toolkit/propToolkit.ts';
import { createLogFires } from './logFire.ts';

const HEARTH = '#8d8378';
const MORTAR = '#d8c4b0';
const IRON = '#1f1d1d';
const STONES = [HEARTH, '#7a7068', '#9a9088'];

/**
 * Row centres run from 0.12 to 0.12 + 12 * 0.098 = 1.296, so the last row ends just inside the
 * wooden shelf that covers it.
 */
const COURSES = Array.from({ length: 13 }, (_, course) => course);
const COURSE = 0.098;
/** Rows of bricks above this one continue across the opening. */
const LINTEL = 9;
/**
 * The step from one brick to the next, joint included: a full brick is 0.25 long and leaves 0.01
 * of mortar showing.
 */
const BRICK = 0.26;

type Wall = readonly [from: number, to: number];

/** Returns the bricks of one row between two ends. Every second row starts with half a brick. */
function getBricks([from, to]: Wall, course: number): readonly Wall[] {
  const bricks: Wall[] = [];
  // Starting half a brick early staggers the joints, and the clamping below cuts the overhang off.
  // For the wall from -0.9 to -0.48, row 0 gives widths 0.25 and 0.16, while row 1 starts at -1.03
  // and gives 0.12 and 0.25.
  for (let at = from - (course % 2 ? BRICK / 2 : 0); at < to - 0.02; at += BRICK) {
    const [left, right] = [Math.max(at, from), Math.min(at + BRICK - 0.01, to)];
    // Slivers are dropped and the mortar behind shows instead. In row 1 of that example the
    // remainder from -0.51 to -0.48 is only 0.03 wide, so it is left out.
    if (right - left > 0.04) bricks.push([left, right]);
  }
  return bricks;
}

/** Builds each brick as a separate block with rounded edges. */
function brickwork(color: string, random: () => number): readonly Part[] {
  const tone = mixColors(color, '#9a4f32', 0.55);
  const tints = [0.85, 1, 1.2, 1.4].map(tint => shade(tone, tint));
  // Called once per brick, so neighbours vary in tone. The fallback only satisfies the type as
  // long as random stays below 1.
  const tint = () => tints[Math.floor(random() * tints.length)] ?? tone;
  return COURSES.flatMap(course => {
    const y = 0.12 + course * COURSE;
    // Up to the lintel row there are two piers with a gap from -0.48 to 0.48, which has to match
    // the opening in the surround. Higher rows span the full width.
    const front: readonly Wall[] =
      course > LINTEL
        ? [[-0.9, 0.9]]
        : [
            [-0.9, -0.48],
            [0.48, 0.9],
          ];
    return [
      ...front.flatMap(wall =>
        getBricks(wall, course).map(([left, right]): Part => {
          // The mortar face lies at z 0.22, so a brick 0.1 deep centred at 0.21 is mostly sunk and
          // stands out by 0.04.
          const at = [(left + right) / 2, y, 0.21] as const;
          return ['box', [right - left, 0.088, 0.1], at, tint(), { corner: 0.014 }];
        }),
      ),
      ...SIDES.flatMap(side =>
        getBricks([-0.27, 0.15], course + 1).map(([back, near]): Part => {
          // The side rows are laid with course + 1, so where the front row starts with a whole
          // brick the side row starts with a half one, and the bond alternates around the corner.
          const at = [side * 0.87, y, (back + near) / 2] as const;
          return ['box', [0.07, 0.088, near - back], at, tint(), { corner: 0.014 }];
        }),
      ),
    ];
  });
}

/**
 * The piers' inner edges at 0.68 - 0.2 = 0.48 and the lintel's underside at 1.01 define the
 * opening. The dark back and side panels line it, and the hearth's top at 0.1 is the level the
 * fire stands on.
 */
const surround: readonly Part[] = [
  ...SIDES.map((side): Part => ['box', [0.4, 1.3, 0.5], [side * 0.68, 0.65, -0.03], MORTAR]),
  ['box', [0.96, 0.29, 0.5], [0, 1.155, -0.03], MORTAR],
  ['box', [0.96, 0.98, 0.03], [0, 0.49, -0.27], '#2a1712'],
  ...SIDES.map((side): Part => ['box', [0.03, 0.98, 0.5], [side * 0.465, 0.49, -0.03], '#1f120d']),
  ['box', [0.96, 0.04, 0.5], [0, 0.09, 0], '#3a332d'],
  ['box', [2.1, 0.1, 0.95], [0, 0.05, 0.2], HEARTH, { corner: 0.03 }],
  ['box', [2.15, 0.12, 0.42], [0, 1.42, 0.05], '#6b4a30', { corner: 0.03 }],
  ['box', [2.05, 0.05, 0.36], [0, 1.34, 0.07], '#4a3020', { corner: 0.01 }],
  ...SIDES.map((side): Part => ['box', [0.03, 0.12, 0.3], [side * 0.3, 0.16, 0], IRON]),
  ['box', [0.66, 0.03, 0.03], [0, 0.2, 0.15], IRON, { corner: 0.01 }],
];

/**
 * Heights are worked out from the shelf's top at 1.42 + 0.06 = 1.48: the vase is centred at 1.59
 * with half its height 0.11, the candles at 1.56 with 0.08. Moving the shelf means moving all of
 * these, and the candle halos too.
 */
const mantel: readonly Part[] = [
  ['box', [0.28, 0.34, 0.03], [-0.7, 1.65, 0.02], '#d9a441', { corner: 0.01, turn: [-0.1, 0, 0] }],
  ['box', [0.22, 0.27, 0.01], [-0.7, 1.652, 0.036], '#f6ead2', { turn: [-0.1, 0, 0] }],
  ['ellipsoid', [0.05, 0.05, 0.004], [-0.7, 1.665, 0.04], '#e8a35a', { turn: [-0.1, 0, 0] }],
  ['cylinder', [0.06, 0.08, 0.22], [0.68, 1.59, 0.04], '#2f5a52'],
  ...['#e05a7a', '#f2c14e', '#f4f1ea'].flatMap((flower, at): Part[] => [
    [
      'cylinder',
      [0.006, 0.006, 0.3],
      [0.68 + (at - 1) * 0.04, 1.82, 0.04],
      '#4f7d4a',
      { turn: [0, 0, (1 - at) * 0.22] },
    ],
    ['ellipsoid', [0.045, 0.038, 0.045], [0.68 + (at - 1) * 0.075, 1.97, 0.04], flower, { soft: true }],
  ]),
  ...[0.38, 0.5].flatMap((x): Part[] => [
    ['cylinder', [0.03, 0.03, 0.16], [x, 1.56, 0.12], '#f6e3c0'],
    ['ellipsoid', [0.013, 0.03, 0.013], [x, 1.665, 0.12], '#ffb347', { glow: true }],
  ]),
  ['cylinder', [0.07, 0.07, 0.012], [0.2, 1.55, 0.06], BRASS_COLOR, { turn: [Math.PI / 2 - 0.15, 0, 0] }],
];

/**
 * The two legs lean against each other: an offset of 0.04 and a tilt of 0.12 bring their tops
 * almost together and spread their lower ends.
 */
const tongs: readonly Part[] = [
  ['cylinder', [0.012, 0.012, 0.7], [-1.2, 0.45, 0.25], IRON],
  ['cylinder', [0.07, 0.09, 0.04], [-1.2, 0.12, 0.25], IRON],
  ...SIDES.map(
    (side): Part => [
      'cylinder',
      [0.008, 0.008, 0.6],
      [-1.2 + side * 0.04, 0.45, 0.3],
      '#2a2a2a',
      { turn: [0, 0, side * 0.12] },
    ],
  ),
  ['ellipsoid', [0.022, 0.022, 0.022], [-1.2, 0.81, 0.25], BRASS_COLOR],
];

export const fires: PropFamily = tools => {
  const { add, addHalos, knitMaterial } = tools;
  const { light, bark } = createLogFires(tools);

  return {
    fireplace(group, _item, color) {
      // Bricks draw from the shared random source here, so fireplaces of one colour still differ.
      // The three spare logs lie 0.08 apart, exactly their diameter, with the middle one raised by
      // 0.045.
      add(group, [
        ...surround,
        ...brickwork(color, tools.random),
        ...mantel,
        ...tongs,
        ['cylinder', [0.2, 0.16, 0.26], [1.25, 0.23, 0.2], knitMaterial('#8a6a44')],
        ...[0.12, 0.2, 0.28].map(
          (z, log): Part => [
            'cylinder',
            [0.04, 0.04, 0.4],
            [1.25, 0.38 + (log % 2) * 0.045, z],
            bark(),
            { turn: [0, log * 0.15, LYING_ACROSS[2]] },
          ],
        ),
      ]);
      // These x positions repeat those of the mantel candles, and z is 0.02 further forward so
      // that each halo sits in front of its flame.
      for (const x of [0.38, 0.5])
        addHalos(group, { at: [x, 1.67, 0.14], size: 0.8, color: '#ff9a4a', strength: 0.3 });
      // At scale 0.9 the tallest flame stretches to about 0.6, which keeps it below the lintel.
      light(group, [0, 0.1, 0.02], 0.9);
    },
    firepit(group) {
      add(group, [
        ...Array.from({ length: 12 }, (_, stone): Part => {
          // Twelve stones at 30 degree steps lie about 0.29 apart along the ring, just over their
          // width of 0.26. Turning each by -angle points its short side outwards.
          const angle = (stone * Math.PI) / 6;
          const at = [0.55 * Math.cos(angle), 0.09, 0.55 * Math.sin(angle)] as const;
          // Three colours divide twelve stones evenly, so neighbours differ even where the last
          // stone meets the first.
          const color = STONES[stone % 3] ?? HEARTH;
          return ['box', [0.2, 0.18, 0.26], at, color, { corner: 0.06, turn: [0, -angle, 0] }];
        }),
        ['cylinder', [0.48, 0.48, 0.03], [0, 0.015, 0], '#2a1a12'],
      ]);
      light(group, [0, 0.03, 0], 1.1);
    },
  };
};
