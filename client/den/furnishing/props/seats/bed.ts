/*
 * Builds a double bed from three lists of rows, for frame, headboard and linen, and adds pillows,
 * cushions and a knitted throw. The layers are stacked by height, each sunk a little into the one
 * below so that no gaps show, which means that raising one requires raising those above it. Frame
 * and headboard go through `wooden`, the linen doesn't.
 */
import type { DenItem } from '#contract/places/denLayout.ts';
import { type Part, repeatAtCorners } from '#rooms/themes/kit/parts.ts';
import { SIDES } from '#scene/pieces.ts';
import { shade } from '../../toolkit/colors.ts';
import type { PropBuilder, PropToolkit } from '../../toolkit/propToolkit.ts';

const LINEN = '#f3ece0';
/**
 * Five seams, 0.31 apart, divide the panel's width of 1.86 into six equal strips.
 */
const CHANNELS = [-0.62, -0.31, 0, 0.31, 0.62];

/**
 * The feet reach up to 0.12, while the frame begins at 0.08, so they are sunk into it. The frame's
 * top at 0.32 carries the mattress.
 */
const frameParts = (frame: string): readonly Part[] => [
  ['box', [2.04, 0.24, 2.24], [0, 0.2, 0], frame, { corner: 0.05 }],
  ...repeatAtCorners((left, front) => [
    'cylinder',
    [0.045, 0.035, 0.12],
    [left * 0.93, 0.06, front * 1.04],
    shade(frame, 0.75),
  ]),
  ['box', [2.06, 0.3, 0.08], [0, 0.45, 1.1], frame, { corner: 0.03 }],
];

/**
 * The panel's front is at z -1.01, and the seams end at -1.003, so they stand out just enough to
 * be seen.
 */
const headboard = (frame: string, color: string): readonly Part[] => [
  ['box', [2.14, 1.22, 0.1], [0, 0.8, -1.1], frame, { corner: 0.05 }],
  ['box', [1.86, 0.86, 0.08], [0, 0.88, -1.05], shade(color, 0.62), { corner: 0.035, soft: true }],
  ...CHANNELS.flatMap((x): Part[] => [
    ['box', [0.014, 0.8, 0.01], [x, 0.88, -1.008], shade(color, 0.42)],
    ...[0.7, 1.05].map((y): Part => ['ellipsoid', [0.018, 0.018, 0.018], [x, y, -1.004], shade(color, 0.5)]),
  ]),
  ['box', [2.18, 0.05, 0.14], [0, 1.43, -1.1], shade(frame, 1.12), { corner: 0.02 }],
];

/**
 * The second row is a thin sheet, 0.01 wider than the mattress on each side, which shows as a line
 * around it. The blanket's top is at 0.685, exactly where the stitching starts, so a thicker
 * blanket would swallow the stitches.
 */
const linenParts = (color: string): readonly Part[] => [
  ['box', [1.9, 0.26, 2.06], [0, 0.45, 0.02], LINEN, { corner: 0.09, soft: true }],
  ['box', [1.92, 0.014, 2.08], [0, 0.575, 0.02], shade(LINEN, 0.92)],
  ['box', [1.98, 0.13, 1.5], [0, 0.62, 0.34], color, { corner: 0.06, soft: true }],
  ...[-0.14, 0.22, 0.58, 0.94].map(
    (z): Part => ['box', [1.94, 0.006, 0.012], [0, 0.688, z], shade(color, 0.75)],
  ),
  ...[-0.55, 0, 0.55].map((x): Part => ['box', [0.012, 0.006, 1.46], [x, 0.688, 0.34], shade(color, 0.75)]),
  ['box', [1.98, 0.1, 0.36], [0, 0.665, -0.4], shade(color, 1.28), { corner: 0.05, soft: true }],
];

/** A made bed with its head towards the wall. */
export const bed =
  ({ add, knitMaterial, wooden }: PropToolkit): PropBuilder =>
  (group, { frameColor, cushionColor, accentColor }: DenItem, color) => {
    const frame = frameColor ?? '#6b4a30';
    // The big pillows are raised slightly at the head end, and the small cushions in front lean
    // back against them. The throw reaches from 0.68 to 0.73, so it covers the stitching at the
    // foot end.
    add(group, [
      ...wooden([...frameParts(frame), ...headboard(frame, color)]),
      ...linenParts(color),
      ...SIDES.flatMap((side): Part[] => [
        [
          'box',
          [0.8, 0.2, 0.46],
          [side * 0.48, 0.75, -0.8],
          '#fbf6ec',
          { corner: 0.1, soft: true, turn: [0.16, 0, 0] },
        ],
        [
          'box',
          [0.4, 0.3, 0.13],
          [side * 0.24, 0.8, -0.5],
          cushionColor ?? '#c98a2e',
          { corner: 0.065, soft: true, turn: [-0.55, 0, 0] },
        ],
      ]),
      ['box', [2.04, 0.05, 0.62], [0, 0.705, 0.78], knitMaterial(accentColor ?? '#d9a441'), { corner: 0.03 }],
    ]);
  };
