/*
 * Builds seats, the bed and a nightstand with a lamp. Simple pieces are written here as rows,
 * while beanbag, gaming chair and bed come from functions that take the tools once and return a
 * builder. The upholstered sofa and armchair share `addUpholstery`, and wooden pieces pass their
 * rows through `wooden` before `add`. Missing cushion and frame colours are replaced by defaults,
 * so an item needs no colours beyond its main one.
 */
import type { Group } from 'three';
import { type Part, repeatAtCorners } from '#rooms/themes/kit/parts.ts';
import type { Triple } from '#scene/pieces.ts';
import { SIDES } from '#scene/pieces.ts';
import { BRASS_COLOR, FIXTURE_METAL_COLOR, shade } from '../../toolkit/colors.ts';
import type { PropFamily } from '../../toolkit/propToolkit.ts';
import { beanbag } from './beanbag.ts';
import { bed } from './bed.ts';
import { gamingChair } from './gamingChair.ts';

type Pillow = { readonly at: Triple; readonly color: string; readonly size?: number; readonly tilt?: number };

/**
 * Height and width follow from `size`, so the default is 0.4 by 0.36, but the depth stays at 0.14.
 * The corner radius is half of that, the most the depth has room for.
 */
const pillow = ({ at, color, size = 0.4, tilt = -0.25 }: Pillow): Part => [
  'box',
  [size, 0.9 * size, 0.14],
  at,
  color,
  { corner: 0.07, soft: true, turn: [tilt, 0, 0] },
];

export const seating: PropFamily = tools => {
  const { add, wooden } = tools;
  // A row holds size, position and corner radius, in that order. The first two have the same type,
  // so swapping them by mistake gives no type error.
  const addUpholstery = (group: Group, color: string, rows: readonly (readonly [Triple, Triple, number])[]) =>
    add(
      group,
      rows.map(([size, at, corner]): Part => ['box', size, at, color, { corner, soft: true }]),
    );

  return {
    // The seat cushions end at 0.975 and the armrests begin at 0.87, so they overlap and hide the
    // joint.
    sofa(group, { cushionColor }, color) {
      addUpholstery(group, color, [
        [[2.1, 0.38, 0.9], [0, 0.26, 0], 0.12],
        [[2.1, 0.62, 0.24], [0, 0.72, -0.34], 0.12],
        ...SIDES.flatMap((side): [Triple, Triple, number][] => [
          [[0.95, 0.16, 0.72], [side * 0.5, 0.5, 0.08], 0.08],
          [[0.22, 0.55, 0.9], [side * 0.98, 0.45, 0], 0.1],
        ]),
      ]);
      // The pillows differ in size, height and tilt so that they look casually placed.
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
    beanbag: beanbag(tools),
    windowSeat(group, { cushionColor }, color) {
      // One chosen colour gives three tones, for example 12 percent lighter for the second
      // cushion, so that they stay distinguishable. The tones are matched to the cushions by
      // index: the third belongs to the one near the middle, at x 0.1.
      const tints = cushionColor
        ? [1, 1.12, 0.88].map(tint => shade(cushionColor, tint))
        : ['#c4704a', '#e8d8bc', '#6f8a5a'];
      add(group, [
        ['box', [1.8, 0.42, 0.7], [0, 0.21, 0], '#e9dcc6', { corner: 0.04 }],
        ['box', [1.74, 0.12, 0.64], [0, 0.48, 0], color, { corner: 0.06, soft: true }],
        ...[-0.6, 0.62, 0.1].map(
          (x, tint): Part => [
            'box',
            [0.42, 0.34, 0.14],
            [x, 0.66, -0.24],
            tints[tint] ?? color,
            { corner: 0.07, soft: true, turn: [-0.2, 0, 0] },
          ],
        ),
      ]);
    },
    // The body's underside is at 0.04, which leaves room for the legs added below.
    ottoman(group, _item, color) {
      add(group, [
        ['box', [0.7, 0.34, 0.7], [0, 0.21, 0], color, { corner: 0.1, soft: true }],
        ['box', [0.62, 0.07, 0.62], [0, 0.42, 0], shade(color, 1.12), { corner: 0.034, soft: true }],
      ]);
      tools.addLegs(group, [0.28, 0.28, 0.05], '#3a2a20');
    },
    // The slats run from 0.48 to 0.98, so they end inside the seat and the top rail. The legs
    // likewise reach 0.01 into the seat, which ends the joints out of sight.
    diningChair(group, _item, color) {
      add(
        group,
        wooden([
          ['box', [0.45, 0.05, 0.45], [0, 0.47, 0], color, { corner: 0.02 }],
          ...repeatAtCorners((left, front) => [
            'box',
            [0.04, 0.45, 0.04],
            [left * 0.19, 0.23, front * 0.19],
            shade(color, 0.75),
            { corner: 0.012 },
          ]),
          ['box', [0.45, 0.06, 0.04], [0, 0.98, -0.2], color, { corner: 0.018 }],
          ...[-0.15, 0, 0.15].map(
            (x): Part => ['box', [0.06, 0.5, 0.03], [x, 0.73, -0.2], color, { corner: 0.01 }],
          ),
        ]),
      );
    },
    // The pole ends at 0.66, exactly where the seat begins. The disc at 0.25 is the footrest.
    barStool(group, _item, color) {
      add(group, [
        ['cylinder', [0.18, 0.17, 0.06], [0, 0.69, 0], color],
        ['cylinder', [0.025, 0.025, 0.66], [0, 0.33, 0], FIXTURE_METAL_COLOR],
        ['cylinder', [0.19, 0.2, 0.03], [0, 0.015, 0], FIXTURE_METAL_COLOR],
        ['cylinder', [0.14, 0.14, 0.02], [0, 0.25, 0], FIXTURE_METAL_COLOR],
      ]);
    },
    gamingChair: gamingChair(tools),
    bed: bed(tools),
    nightstand(group, { frameColor }, color) {
      // Without a frame colour, legs and top become a lighter tone of the body.
      const frame = frameColor ?? shade(color, 1.25);
      // Legs, body and top meet at 0.22 and 0.54, and the top ends at 0.575. The knobs sit on the
      // drawer fronts, which end at z 0.225.
      add(
        group,
        wooden([
          ...repeatAtCorners((left, front) => [
            'cylinder',
            [0.024, 0.016, 0.22],
            [left * 0.21, 0.11, front * 0.17],
            frame,
          ]),
          ['box', [0.5, 0.32, 0.42], [0, 0.38, 0], color, { corner: 0.025 }],
          ['box', [0.55, 0.035, 0.47], [0, 0.5575, 0], frame, { corner: 0.012 }],
          ...[0.46, 0.3].flatMap((y): Part[] => [
            ['box', [0.42, 0.13, 0.02], [0, y, 0.215], shade(color, 1.14), { corner: 0.008 }],
            ['ellipsoid', [0.015, 0.015, 0.015], [0, y, 0.235], BRASS_COLOR],
          ]),
        ]),
      );
      // The lamp stands on the top at 0.575, so it must move if the height of the nightstand
      // changes. It is added separately, because it isn't wood.
      add(group, [
        ['cylinder', [0.06, 0.08, 0.22], [0, 0.685, 0], '#d9c7a3'],
        ['cylinder', [0.1, 0.14, 0.16], [0, 0.865, 0], '#f6e3c0', { glow: true }],
      ]);
      tools.addHalos(group, { at: [0, 0.88, 0], size: 1.6, color: '#ffb060', strength: 0.45 });
      // The light is slightly in front of the shade's centre, and its range of 4 is shorter than
      // the floor lamp's 6, which keeps it a small bedside light.
      tools.glow(group, { at: [0, 0.92, 0.1], color: '#ffcf8f', intensity: 2.2, distance: 4 });
    },
  };
};
