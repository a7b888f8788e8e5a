/*
 * Builds a gaming chair from a fixed five-armed base, a seat and a leaning back. `base` doesn't
 * depend on the colour, so all chairs share it, while `seat` and `back` take the item's colour for
 * their accents. The back is described in its own coordinates and tilted as a whole by the group
 * it is added to.
 */
import type { Part } from '#rooms/themes/kit/parts.ts';
import { SIDES } from '#scene/pieces.ts';
import type { PropBuilder, PropToolkit } from '../../toolkit/propToolkit.ts';

const FABRIC = '#202633';
const SPOKES = [0, 1, 2, 3, 4];

const base: readonly Part[] = [
  ['cylinder', [0.035, 0.045, 0.32], [0, 0.26, 0], '#747f8c'],
  ...SPOKES.flatMap((spoke): Part[] => {
    // Five arms spread over a full circle are 72 degrees apart, and arm 0 points to the front.
    const angle = (spoke * 2 * Math.PI) / 5;
    // Sine for x and cosine for z match a turn around y, so a box that is long in z points
    // outwards when turned by the same angle. For arm 1, a radius of 0.14 gives x 0.133 and z
    // 0.043.
    const at = (radius: number, height: number) =>
      [Math.sin(angle) * radius, height, Math.cos(angle) * radius] as const;
    // An arm reaches out to 0.14 + 0.17 = 0.31, the wheel's centre. The quarter turn around z lays
    // the wheel on its side, and its radius equals its height of 0.045, so it touches the floor.
    return [
      ['box', [0.045, 0.045, 0.34], at(0.14, 0.1), '#252c36', { corner: 0.012, turn: [0, angle, 0] }],
      ['cylinder', [0.045, 0.045, 0.055], at(0.31, 0.045), '#151a21', { turn: [0, angle, Math.PI / 2] }],
    ];
  }),
];

const seat = (color: string): readonly Part[] => [
  ['box', [0.58, 0.12, 0.55], [0, 0.46, 0.02], FABRIC, { corner: 0.05, soft: true }],
  ['box', [0.4, 0.035, 0.46], [0, 0.52, 0.02], '#343e4e', { corner: 0.016, soft: true }],
  ...SIDES.flatMap((side): Part[] => [
    ['box', [0.07, 0.065, 0.48], [side * 0.25, 0.52, 0.02], color, { corner: 0.03, soft: true }],
    ['box', [0.04, 0.19, 0.035], [side * 0.33, 0.61, 0], '#191f2a', { corner: 0.01 }],
    ['box', [0.1, 0.045, 0.32], [side * 0.33, 0.72, 0.02], '#191f2a', { corner: 0.02 }],
  ]),
];

/**
 * Heights count from the group's origin, not from the floor. The side bolsters turn in opposite
 * directions, so they spread apart towards the top.
 */
const back = (color: string): readonly Part[] => [
  ['box', [0.51, 0.84, 0.12], [0, 0.37, 0], FABRIC, { corner: 0.055, soft: true }],
  ['box', [0.31, 0.6, 0.035], [0, 0.36, 0.07], '#343e4e', { corner: 0.016, soft: true }],
  ...SIDES.flatMap((side): Part[] => [
    [
      'box',
      [0.09, 0.66, 0.13],
      [side * 0.22, 0.36, 0.03],
      color,
      { corner: 0.04, soft: true, turn: [0, 0, -side * 0.08] },
    ],
    ['box', [0.07, 0.035, 0.02], [side * 0.09, 0.69, 0.062], '#0d1017', { corner: 0.008 }],
  ]),
  ['box', [0.29, 0.12, 0.08], [0, 0.52, 0.1], '#151a24', { corner: 0.038, soft: true }],
  ['box', [0.33, 0.13, 0.1], [0, 0.12, 0.1], color, { corner: 0.045, soft: true }],
  ['box', [0.1, 0.025, 0.015], [0, 0.75, 0.062], color, { corner: 0.006 }],
];

export const gamingChair =
  ({ add, addGroup }: PropToolkit): PropBuilder =>
  (group, _item, color) => {
    add(group, [...base, ...seat(color)]);
    // The pivot is near the lower end of the back, so the tilt of -0.12 moves the top backwards
    // while the bottom stays at the seat.
    add(addGroup(group, [0, 0.6, -0.22], [-0.12, 0, 0]), back(color));
  };
