/*
 * Builds a lit glass cabinet that shows up to nine things in three rows. The outer function
 * creates the metals once, and the builder it returns adds the cabinet, the glass and the lights
 * before filling the rows from the item's slots. Just the cabinet's own parts pass through
 * `wooden`.
 */
import { FACING_FRONT, type Part } from '#rooms/themes/kit/parts.ts';
import { itemSlots } from '#rules/den/furniture/itemFields.ts';
import { SIDES } from '#scene/pieces.ts';
import { shade } from '../../toolkit/colors.ts';
import type { PropBuilder, PropToolkit } from '../../toolkit/propToolkit.ts';
import { buildShelfProps } from './shelfProps.ts';

const GOLD = '#c9a85a';
const PLACES = [-0.37, 0, 0.37];
/** Heights of the cabinet's top and the two glass shelves. */
const ROWS = [0.65, 1.041, 1.451];

/**
 * The dark backing plane is at z -0.178, slightly in front of the wooden back, whose face is at
 * -0.18, so the two do not flicker.
 */
const cabinet = (color: string): readonly Part[] => {
  const frame = shade(color, 0.82);
  return [
    ['box', [1.2, 0.12, 0.4], [0, 0.06, 0], shade(color, 0.6)],
    ['box', [1.2, 0.5, 0.4], [0, 0.37, 0], color, { corner: 0.01 }],
    ...SIDES.flatMap((side): Part[] => [
      ['box', [0.565, 0.44, 0.02], [side * 0.29, 0.37, 0.205], shade(color, 1.08), { corner: 0.006 }],
      ['box', [0.46, 0.32, 0.012], [side * 0.29, 0.37, 0.219], shade(color, 1.16), { corner: 0.005 }],
      ['box', [0.05, 1.24, 0.4], [side * 0.575, 1.25, 0], frame, { corner: 0.01 }],
    ]),
    ['box', [1.22, 0.03, 0.42], [0, 0.635, 0], frame, { corner: 0.01 }],
    ['box', [1.2, 1.22, 0.02], [0, 1.24, -0.19], frame],
    ['plane', [1.1, 1.2], [0, 1.24, -0.178], '#1d2230', { soft: true }],
    ['box', [1.26, 0.08, 0.44], [0, 1.9, 0], frame, { corner: 0.02 }],
    ['box', [1.2, 0.03, 0.4], [0, 1.85, 0], shade(color, 0.7)],
  ];
};

export function trophyCase(tools: PropToolkit): PropBuilder {
  const { add, glassMaterial: glass, metal, neon, wooden } = tools;
  const [brass, steel, pin] = [metal(GOLD, 0.25), metal('#c3c8cf', 0.25), metal(GOLD, 0.3)];

  // Makes the glass door of one half, together with the knob of the cupboard door below it and a
  // strip of light behind the pane. The rails are 0.565 wide around 0.2825, so those of the two
  // halves meet at the middle.
  const door = (side: -1 | 1): readonly Part[] => {
    const x = side * 0.2825;
    return [
      ['box', [0.53, 1.15, 0.006], [x, 1.24, 0.198], glass],
      ...[1.825, 0.662].map((y): Part => ['box', [0.565, 0.025, 0.02], [x, y, 0.198], steel]),
      ...SIDES.map((edge): Part => ['box', [0.014, 1.18, 0.016], [x + edge * 0.27, 1.24, 0.198], steel]),
      ['ellipsoid', [0.018, 0.018, 0.018], [side * 0.05, 0.42, 0.232], brass],
      ['box', [0.01, 1.16, 0.012], [side * 0.545, 1.24, 0.15], neon('#fff1d6')],
    ];
  };
  // The pins are centred 0.016 below the glass and are 0.02 high, so their tops touch its
  // underside at `y - 0.006`.
  const shelf = (y: number): readonly Part[] => [
    ['box', [1.08, 0.012, 0.34], [0, y, -0.01], glass],
    ...SIDES.flatMap(side =>
      [-0.12, 0.1].map((z): Part => ['cylinder', [0.006, 0.006, 0.02], [side * 0.535, y - 0.016, z], pin]),
    ),
  ];

  return (group, item, color) => {
    add(group, [
      ...wooden(cabinet(color)),
      ...[1.035, 1.445].flatMap(shelf),
      ...SIDES.flatMap(door),
      ['box', [1.06, 0.012, 0.025], [0, 1.828, 0.12], neon('#fff1d6')],
      ['cylinder', [0.012, 0.012, 0.02], [0.02, 1.2, 0.212], brass, { turn: FACING_FRONT }],
    ]);
    tools.glow(group, { at: [0, 1.62, 0.12], color: '#ffe6c2', intensity: 2.2, distance: 3 });
    const slots = itemSlots(item);
    // The rows must follow the boards: the trim ends at 0.65, and the glass at 1.035 and 1.445 is
    // 0.012 thick, which puts its upper faces at 1.041 and 1.451.
    ROWS.forEach((height, row) => {
      // Row 1 begins at slot 3 and row 2 at slot 6. The slice has no end because just as many
      // slots are read as there are places.
      buildShelfProps(tools, group, slots.slice(row * PLACES.length), { x: PLACES, height });
    });
  };
}
