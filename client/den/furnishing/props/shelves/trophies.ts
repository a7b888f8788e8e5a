/*
 * Builds four awards: a cup, a star on a post, a medal on a card and a shield. Each builder adds
 * its parts to the frame it is given, with y 0 as the surface the award stands on. The cup and the
 * star post share one plinth, while the medal and the shield have a flat foot and lean back in a
 * group of their own. Star, cup and shield are special geometries obtained through the toolkit's
 * cache.
 */
import { ExtrudeGeometry, Shape } from 'three';
import { FACING_FRONT, type Part } from '#rooms/themes/kit/parts.ts';
import { lathe } from '#scene/lathe.ts';
import { SIDES } from '#scene/pieces.ts';
import { shade } from '../../toolkit/colors.ts';
import type { PropToolkit } from '../../toolkit/propToolkit.ts';
import type { SmallThing } from './smallThing.ts';

/** The outline of a cup, from the centre of its foot to the centre of its inside: radius and height. */
const CUP = [
  [0, 0],
  [0.032, 0],
  [0.033, 0.006],
  [0.014, 0.016],
  [0.008, 0.03],
  [0.008, 0.052],
  [0.016, 0.058],
  [0.008, 0.066],
  [0.01, 0.074],
  [0.03, 0.082],
  [0.048, 0.098],
  [0.058, 0.125],
  [0.062, 0.155],
  [0.067, 0.162],
  [0.063, 0.165],
  [0.057, 0.158],
  [0.052, 0.13],
  [0.04, 0.106],
  [0, 0.099],
] as const;

/** Creates a centred star with five points, one of them at the top. */
function starGeometry(tools: PropToolkit, outer: number, inner: number, thickness: number) {
  return tools.cachedGeometry(`star ${outer} ${inner}`, () => {
    const star = new Shape();
    for (let point = 0; point < 10; point++) {
      // Points alternate between the outer and inner radius, 36 degrees apart. Here y grows
      // upwards, so point 0 lies at (0, outer), the top.
      const [radius, angle] = [point % 2 ? inner : outer, (point * Math.PI) / 5];
      const at = [radius * Math.sin(angle), radius * Math.cos(angle)] as const;
      // The path has to begin with a move, or the first line would start from the origin.
      if (point === 0) star.moveTo(...at);
      else star.lineTo(...at);
    }
    star.closePath();
    // The bevel adds to both faces and to the outline. A star of thickness 0.012 gets a bevel of
    // 0.0036 and ends up 0.0192 thick.
    const bevel = 0.3 * thickness;
    const body = { depth: thickness, bevelThickness: bevel, bevelSize: bevel, bevelSegments: 2 };
    // Extrusion starts at z 0 and runs forwards, so moving it back by half the depth centres the
    // star.
    return new ExtrudeGeometry(star, body).translate(0, 0, -thickness / 2);
  });
}

/**
 * Two stacked blocks with a metal plate in front. The top is at 0.075, the height at which the cup
 * and the post start, so these numbers must change together.
 */
const plinth = ({ metal }: PropToolkit): readonly Part[] => [
  ['box', [0.1, 0.045, 0.1], [0, 0.0225, 0], '#1b1a1a', { corner: 0.004 }],
  ['box', [0.076, 0.03, 0.076], [0, 0.06, 0], '#2a2624', { corner: 0.003 }],
  ['box', [0.06, 0.02, 0.002], [0, 0.0225, 0.051], metal('#c9a85a', 0.35)],
];

/**
 * The handles are half rings, which arch upwards until turned. A quarter turn, in opposite
 * directions for the two sides, makes each one bulge away from the cup.
 */
export function trophy({ tools, frame, color }: SmallThing): void {
  const metal = tools.metal(color);
  const cup = tools.cachedGeometry('cup', () => lathe(CUP, 40));
  tools.add(frame, [
    ...plinth(tools),
    ['shape', cup, [0, 0.075, 0], metal],
    ...SIDES.map(
      (side): Part => [
        'ring',
        [0.026, 0.005, Math.PI],
        [side * 0.06, 0.21, 0],
        metal,
        { turn: [0, 0, (-side * Math.PI) / 2] },
      ],
    ),
  ]);
}

export function starTrophy({ tools, frame, color }: SmallThing): void {
  const ring = tools.metal(color, 0.25);
  tools.add(frame, [
    ...plinth(tools),
    ['box', [0.03, 0.1, 0.03], [0, 0.125, 0], '#efe9df', { corner: 0.004 }],
    ...[0.078, 0.172].map((y): Part => ['cylinder', [0.022, 0.022, 0.008], [0, y, 0], ring]),
    ['shape', starGeometry(tools, 0.058, 0.024, 0.012), [0, 0.232, 0], tools.metal(color, 0.16)],
  ]);
}

/**
 * The ribbons turn in opposite directions and form a V whose lower ends meet near the middle,
 * behind the disc. From the card's face at z 0.006 the layers come forwards in order: ribbons,
 * disc, then star.
 */
export function medal({ tools, frame, color }: SmallThing): void {
  tools.add(frame, [['box', [0.11, 0.01, 0.07], [0, 0.005, 0], '#2a1d16']]);
  tools.add(tools.addGroup(frame, [0, 0.105, -0.01], [-0.16, 0, 0]), [
    ['box', [0.12, 0.17, 0.012], [0, 0, 0], '#1f2a44', { soft: true }],
    ...SIDES.map(
      (side): Part => [
        'box',
        [0.024, 0.09, 0.003],
        [side * 0.014, 0.038, 0.0085],
        side < 0 ? '#b3262d' : '#1e3f8a',
        { turn: [0, 0, -side * 0.32] },
      ],
    ),
    ['cylinder', [0.034, 0.034, 0.006], [0, -0.022, 0.011], tools.metal(color, 0.22), { turn: FACING_FRONT }],
    ['shape', starGeometry(tools, 0.02, 0.009, 0.003), [0, -0.022, 0.015], tools.metal(shade(color, 0.82))],
    ['ring', [0.006, 0.0015], [0, 0.016, 0.011], tools.metal(color)],
  ]);
}

export function plaque({ tools, frame, color }: SmallThing): void {
  // A fixed key is enough, since the outline depends on no argument.
  const shield = tools.cachedGeometry('shield', () => {
    const outline = new Shape();
    outline.moveTo(-0.07, 0.09);
    outline.lineTo(0.07, 0.09);
    outline.lineTo(0.07, -0.01);
    outline.quadraticCurveTo(0.065, -0.06, 0, -0.095);
    outline.quadraticCurveTo(-0.065, -0.06, -0.07, -0.01);
    outline.closePath();
    const body = { depth: 0.016, bevelThickness: 0.004, bevelSize: 0.004, bevelSegments: 2 };
    // With the bevel, the centred shield reaches z 0.012. The metal strip further down starts at
    // exactly that depth and so lies on its face.
    return new ExtrudeGeometry(outline, body).translate(0, 0, -0.008);
  });
  tools.add(frame, [['box', [0.12, 0.01, 0.06], [0, 0.005, 0], '#2a1d16']]);
  tools.add(tools.addGroup(frame, [0, 0.11, -0.01], [-0.12, 0, 0]), [
    ['shape', shield, [0, 0, 0], '#5a3520'],
    ['shape', starGeometry(tools, 0.03, 0.013, 0.006), [0, 0.03, 0.016], tools.metal(color)],
    ['box', [0.09, 0.03, 0.003], [0, -0.03, 0.0135], tools.metal(color, 0.3)],
  ]);
}
