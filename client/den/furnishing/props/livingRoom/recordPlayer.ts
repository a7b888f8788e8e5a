/*
 * Builds a record player on a cabinet with a speaker grille and a shelf of sleeves. Parts that
 * stay put are plain rows, while the record and the tone arm get groups of their own, placed at
 * their pivots, and the lamp gets its own material. These three go into `tools.turntables`,
 * through which other code can animate them. The grille and the grooves are painted on canvases
 * and used as textures.
 */
import { CylinderGeometry, MeshStandardMaterial } from 'three';
import { FACING_FRONT, type Part, repeatAtCorners } from '#rooms/themes/kit/parts.ts';
import { type Context, fillDisc, strokeCircle, withStops } from '#scene/painting.ts';
import { SIDES } from '#scene/pieces.ts';
import { BRASS_COLOR, shade } from '../../toolkit/colors.ts';
import type { PropFamily } from '../../toolkit/propToolkit.ts';

/**
 * One sleeve stands on the shelf for each colour. They start at x 0.075 in steps of 0.05, so six
 * end at 0.325, inside the opening that ends at 0.35. A seventh would stick out.
 */
const SLEEVES = ['#a8553a', '#2f5a52', '#d9a441', '#efe1c6', '#6b4a7a', '#3d5a80'];

function paintGrille(context: Context): void {
  context.fillStyle = '#b9a47f';
  context.fillRect(0, 0, 64, 64);
  context.fillStyle = 'rgba(70,50,30,.35)';
  for (let at = 0; at < 64; at += 3) {
    context.fillRect(at, 0, 1, 64);
    context.fillRect(0, at, 64, 1);
  }
}

/** Paints the grooves, and a highlight that makes the rotation visible. */
function paintRecord(context: Context, random: () => number): void {
  // The texture's 128 pixels from centre to edge cover the record's radius of 0.145. Rings start
  // at 26 pixels, but the label covers about the first 42.
  context.fillStyle = '#0c0c0c';
  context.fillRect(0, 0, 256, 256);
  context.lineWidth = 1;
  for (let radius = 26; radius <= 126; radius += 2.1) {
    context.strokeStyle = `rgba(255,255,255,${0.03 + 0.09 * random()})`;
    strokeCircle(context, [128, 128], radius);
  }
  // Both colours are white and differ only in alpha, so the highlight fades without turning grey.
  const [sheen, none] = ['rgba(255,255,255,0.14)', 'rgba(255,255,255,0)'];
  // The two highlights peak at 0.1 and 0.6, half a turn apart. The gradient begins and ends with
  // `none`, so no seam shows where the circle closes.
  context.fillStyle = withStops(context.createConicGradient(0, 128, 128), [
    [0, none],
    [0.1, sheen],
    [0.2, none],
    [0.5, none],
    [0.6, sheen],
    [0.7, none],
  ]);
  fillDisc(context, [128, 128], 126);
}

/**
 * Legs, body and lid meet at heights 0.2 and 0.5, and the lid ends at 0.53, where the deck in
 * `fittings` begins.
 */
const cabinet = (color: string): readonly Part[] => {
  const dark = shade(color, 0.55);
  return [
    ...repeatAtCorners((left, front) => [
      'cylinder',
      [0.026, 0.015, 0.2],
      [left * 0.34, 0.1, front * 0.17],
      dark,
    ]),
    ['box', [0.78, 0.3, 0.43], [0, 0.35, 0], color, { corner: 0.015 }],
    ['box', [0.82, 0.03, 0.47], [0, 0.515, 0], shade(color, 1.18), { corner: 0.012 }],
    ['box', [0.37, 0.25, 0.012], [-0.2, 0.35, 0.215], dark],
    ['box', [0.34, 0.25, 0.012], [0.2, 0.35, 0.215], dark],
  ];
};

/**
 * These rows don't depend on the item's colour, so all record players share them. The deck ends at
 * 0.58 and the platter at 0.598, just inside the underside of the record, which is centred at 0.6.
 */
const fittings: readonly Part[] = [
  ['box', [0.3, 0.21, 0.004], [0.2, 0.35, 0.2215], '#140e09'],
  ...SLEEVES.map(
    (sleeve, at): Part => [
      'box',
      [0.03, 0.19, 0.016],
      [0.075 + 0.05 * at, 0.345, 0.225],
      sleeve,
      { corner: 0.005 },
    ],
  ),
  ...SIDES.map(
    (side): Part => [
      'cylinder',
      [0.011, 0.011, 0.02],
      [side * 0.02, 0.43, 0.224],
      BRASS_COLOR,
      { turn: FACING_FRONT },
    ],
  ),
  ['box', [0.7, 0.05, 0.4], [0, 0.555, 0], '#1f1812', { corner: 0.01 }],
  ['cylinder', [0.158, 0.158, 0.018], [-0.1, 0.589, 0], '#9aa0a6'],
  ['cylinder', [0.03, 0.034, 0.04], [0.25, 0.6, -0.1], '#2b2b2b'],
  ...[0.26, 0.31].map((x): Part => ['cylinder', [0.016, 0.016, 0.012], [x, 0.586, 0.165], BRASS_COLOR]),
  ...SIDES.map((side): Part => ['box', [0.05, 0.02, 0.02], [side * 0.22, 0.595, -0.195], '#1a1a1a']),
];

/** The record player. The den turns the record, because it knows whether music is playing. */
export const recordPlayer: PropFamily = tools => ({
  recordPlayer(group, _item, color) {
    const { add, addGroup, keepTogether, painted, surface, track } = tools;
    const grille = surface({ map: painted('grille', [64, 64], paintGrille), roughness: 1 }, 0);
    add(group, [
      ...tools.wooden(cabinet(color)),
      ...fittings,
      ['plane', [0.33, 0.21], [-0.2, 0.35, 0.2225], grille],
    ]);

    // The group's origin is the record's axis, above the platter's centre. Turning the group
    // around y spins disc, label and spindle in place; the strip on the label lies off centre, so
    // it circles visibly.
    const spin = keepTogether(addGroup(group, [-0.1, 0.6, 0]), true);
    const grooves = surface(
      {
        map: painted('record', [256, 256], context => paintRecord(context, tools.random)),
        roughness: 0.3,
        metalness: 0.25,
      },
      0,
    );
    const disc = tools.cachedGeometry('record', () => new CylinderGeometry(0.145, 0.145, 0.006, 48));
    add(spin, [
      ['shape', disc, [0, 0, 0], grooves],
      ['cylinder', [0.048, 0.048, 0.002], [0, 0.0035, 0], '#c4704a'],
      ['box', [0.03, 0.001, 0.008], [0.024, 0.0048, 0], '#f6ead2'],
      ['cylinder', [0.004, 0.004, 0.018], [0, 0.008, 0], '#d6dade'],
    ]);

    // The origin is the arm's pivot, above its base. Turned by -0.35, the head rests about 0.21
    // from the record's centre, clear of its radius of 0.145. At a turn of 0 it would be about
    // 0.11 away, over the grooves.
    const arm = keepTogether(addGroup(group, [0.25, 0.628, -0.1], [0, -0.35, 0]), true);
    add(arm, [
      ['box', [0.3, 0.008, 0.008], [-0.14, 0, 0], '#cfd3d6', { corner: 0.003 }],
      ['box', [0.04, 0.012, 0.02], [-0.295, -0.004, 0.004], '#2b2b2b', { corner: 0.003, turn: [0, 0.25, 0] }],
      ['cylinder', [0.014, 0.014, 0.04], [0.035, 0, 0], '#6d7278', { turn: [0, 0, Math.PI / 2] }],
    ]);

    // The lamp starts dark, since its emissive intensity is 0. It has a material of its own, so
    // lighting it doesn't light anything else.
    const led = track(
      new MeshStandardMaterial({ color: '#16331f', emissive: '#35ff7a', emissiveIntensity: 0 }),
    );
    add(group, [['ellipsoid', [0.007, 0.007, 0.007], [0.31, 0.583, 0.12], led]]);
    tools.turntables.push({ spin, arm, led });

    // The cover encloses the record and the arm. Without `depthWrite: false`, it could hide
    // transparent things behind it that are drawn later.
    const cover = tools.cachedMaterial('dust cover', () =>
      surface({ color: '#dfe9f2', transparent: true, opacity: 0.13, roughness: 0.08, depthWrite: false }, 0),
    );
    add(group, [['box', [0.68, 0.1, 0.38], [0, 0.635, 0], cover]]);
  },
});
