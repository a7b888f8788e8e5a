/*
 * Builds a sofa and an armchair from soft, rounded boxes. `addUpholstery` turns short rows of
 * size, position and corner radius into parts that share one colour, and `pillow` makes the loose
 * cushions, which have colours of their own.
 */
import type { Group } from 'three';
import type { Triple } from '#scene/pieces.ts';
import { SIDES } from '#scene/pieces.ts';
import type { Part } from '../toolkit/parts.ts';
import type { PropFamily } from '../toolkit/propToolkit.ts';

type Pillow = { readonly at: Triple; readonly color: string; readonly size?: number; readonly tilt?: number };

/**
 * The corner radius is half the depth of 0.14, so the edges are fully round. A negative tilt leans
 * the top backwards.
 */
const pillow = ({ at, color, size = 0.4, tilt = -0.25 }: Pillow): Part => [
  'box',
  [size, 0.9 * size, 0.14],
  at,
  color,
  { corner: 0.07, soft: true, turn: [tilt, 0, 0] },
];

/** What people sit and lie on, and the nightstand. */
export const seating: PropFamily = ({ add }) => {
  const addUpholstery = (group: Group, color: string, rows: readonly (readonly [Triple, Triple, number])[]) =>
    add(
      group,
      rows.map(([size, at, corner]): Part => ['box', size, at, color, { corner, soft: true }]),
    );

  return {
    // The seat cushions overlap the armrests slightly, so no gap shows between them.
    sofa(group, { cushionColor }, color) {
      addUpholstery(group, color, [
        [[2.1, 0.38, 0.9], [0, 0.26, 0], 0.12],
        [[2.1, 0.62, 0.24], [0, 0.72, -0.34], 0.12],
        ...SIDES.flatMap((side): [Triple, Triple, number][] => [
          [[0.95, 0.16, 0.72], [side * 0.5, 0.5, 0.08], 0.08],
          [[0.22, 0.55, 0.9], [side * 0.98, 0.45, 0], 0.1],
        ]),
      ]);
      // A chosen `cushionColor` replaces all three default colours, so the pillows then match.
      add(group, [
        pillow({ at: [-0.68, 0.78, -0.14], color: cushionColor ?? '#e8d8bc' }),
        pillow({ at: [0.66, 0.78, -0.14], color: cushionColor ?? '#c98a2e', size: 0.38 }),
        pillow({ at: [-0.3, 0.74, -0.12], color: cushionColor ?? '#a8553a', size: 0.32, tilt: -0.15 }),
      ]);
    },
    armchair(group, _item, color) {
      addUpholstery(group, color, [
        [[1, 0.38, 0.9], [0, 0.26, 0], 0.12],
        [[0.66, 0.16, 0.72], [0, 0.5, 0.08], 0.08],
        [[1, 0.66, 0.24], [0, 0.74, -0.34], 0.12],
        ...SIDES.map((side): [Triple, Triple, number] => [[0.2, 0.52, 0.9], [side * 0.42, 0.44, 0], 0.1]),
      ]);
    },
  };
};
