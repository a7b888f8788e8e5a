/*
 * Builds a gaming desk complete with keyboard, mouse, screen, computer, headphones and microphone.
 * Plain functions list the parts of each section in the desk's own coordinates, with the floor at
 * y 0, and the builder joins them in a single call. The chosen colour affects the woodwork alone.
 * Sections with glowing parts receive `neon` as an argument, because they stand outside the
 * function that holds the toolkit. The live screen and its halo are added after the solid parts.
 */
import { FACING_FRONT, LYING_ACROSS, type Part, repeatAtCorners } from '#rooms/themes/kit/parts.ts';
import type { Context } from '#scene/painting.ts';
import { SIDES, type Triple } from '#scene/pieces.ts';
import { shade } from '../../toolkit/colors.ts';
import type { PropBuilder, PropToolkit } from '../../toolkit/propToolkit.ts';

const METAL = '#252c36';
const TEAL = '#65dfd1';
/**
 * Heights of the drawer centres. The fronts and their handles both use this list, so they move
 * together.
 */
const DRAWERS = [0.58, 0.42, 0.26];
const KEY_COLORS = ['#52dccc', '#68b7ff', '#a28cff', '#e38bd4', '#ffc87c'];
/**
 * One letter for each of the fifteen columns, repeated in the rows below the digits.
 */
const LETTERS = 'QWERTYUIOPASDFG';

/**
 * Paints the rim first and the face over it. The face is inset by 2 pixels at the top and sides
 * but 3 at the bottom, which gives the key a thicker lower edge. The defaults satisfy the type, as
 * a plain number array may be shorter than four.
 */
function paintKey(context: Context, [x, y, width, height]: readonly number[], rim: string): void {
  const [left = 0, top = 0, wide = 0, high = 0] = [x, y, width, height];
  context.fillStyle = rim;
  context.fillRect(left, top, wide, high);
  context.fillStyle = '#283244';
  context.fillRect(left + 2, top + 2, wide - 4, high - 5);
}

function paintKeys(context: Context): void {
  context.fillStyle = '#10151e';
  context.fillRect(0, 0, 512, 160);
  context.font = '12px monospace';
  for (let row = 0; row < 5; row++)
    for (let column = 0; column < 15; column++) {
      // Leaves columns 3 to 9 of the last row free for the space bar, which is painted after the
      // loops. Its corner (107, 126) is where column 3 of that row would start: 8 + 33 * 3 and 6 +
      // 30 * 4.
      if (row === 4 && column >= 3 && column <= 9) continue;
      // Keys of 29 by 25 pixels on a grid of 33 by 30 leave gaps of 4 and 5. The last column ends
      // at 499 and the last row at 151, inside the canvas of 512 by 160.
      const [x, y] = [8 + 33 * column, 6 + 30 * row];
      paintKey(context, [x, y, 29, 25], KEY_COLORS[column % 5] ?? TEAL);
      context.fillStyle = '#e4ebfa';
      // The top row counts 1 to 9, then 0, then starts again at 1.
      context.fillText(row === 0 ? `${(column + 1) % 10}` : (LETTERS[column] ?? ''), x + 7, y + 16);
    }
  paintKey(context, [107, 126, 223, 25], '#9b8cff');
}

type Neon = PropToolkit['neon'];

/**
 * The upper face of the desk is at 0.777, and the things on it are placed by that height. Raising
 * the top means raising them too.
 */
const woodwork = (color: string): readonly Part[] => [
  ['box', [1.4, 0.05, 0.7], [0, 0.745, 0], color, { corner: 0.018 }],
  ['box', [1.42, 0.012, 0.72], [0, 0.771, 0], shade(color, 1.12), { corner: 0.005 }],
  ['box', [1.2, 0.32, 0.02], [-0.05, 0.46, -0.3], shade(color, 0.8)],
  ['box', [0.4, 0.56, 0.58], [0.43, 0.4, 0], shade(color, 0.86), { corner: 0.012 }],
  ...DRAWERS.map(
    (y): Part => ['box', [0.36, 0.14, 0.02], [0.43, y, 0.295], shade(color, 1.05), { corner: 0.006 }],
  ),
];

/**
 * Each pass over the sides adds one long rail, at the front or back, and one short rail, at the
 * left or right. The legs are 0.72 high and so end at the underside of the wooden top.
 */
const frame = (neon: Neon): readonly Part[] => [
  ...SIDES.flatMap((side): Part[] => [
    ['box', [1.26, 0.09, 0.03], [0, 0.67, side * 0.31], METAL],
    ['box', [0.03, 0.09, 0.62], [side * 0.64, 0.67, 0], METAL],
  ]),
  ...repeatAtCorners((left, front) => [
    'box',
    [0.055, 0.72, 0.055],
    [left * 0.645, 0.36, front * 0.315],
    METAL,
  ]),
  ...DRAWERS.map((y): Part => ['box', [0.12, 0.012, 0.02], [0.43, y + 0.03, 0.312], '#c9ced4']),
  ['box', [1.25, 0.012, 0.012], [0, 0.72, 0.34], neon('#45b8b0')],
];

/**
 * The keyboard's body ends at 0.803, and the painted keys are laid at 0.804, just above it.
 */
const peripherals = (neon: Neon): readonly Part[] => [
  ['box', [0.96, 0.008, 0.29], [-0.08, 0.775, 0.16], '#151d2b', { soft: true }],
  ['box', [0.53, 0.022, 0.17], [-0.16, 0.792, 0.17], '#242d3b', { corner: 0.008 }],
  ['ellipsoid', [0.045, 0.025, 0.065], [0.25, 0.8, 0.18], '#303b4e'],
  ['ellipsoid', [0.006, 0.012, 0.04], [0.25, 0.815, 0.2], neon(TEAL)],
  ['cylinder', [0.008, 0.008, 0.012], [0.25, 0.824, 0.145], '#151a21', { turn: LYING_ACROSS }],
  ['box', [0.24, 0.018, 0.15], [-0.14, 0.785, -0.2], METAL, { corner: 0.006 }],
  ['box', [0.035, 0.16, 0.025], [-0.14, 0.86, -0.24], METAL],
  ['box', [0.8, 0.43, 0.035], [-0.14, 1.08, -0.23], '#151b26', { corner: 0.012 }],
];

const FAN_COLORS = [TEAL, '#9b8cff', '#e38bd4'];

/** The computer on the desk. It has a window in its side and glowing fans in front. */
const computer = (neon: Neon): readonly Part[] => [
  ['box', [0.25, 0.43, 0.48], [0.54, 0.99, -0.06], '#171e2a', { corner: 0.012 }],
  ['box', [0.008, 0.3, 0.32], [0.412, 1.01, -0.06], '#26374b'],
  ['box', [0.01, 0.05, 0.3], [0.412, 0.82, -0.06], '#48566b'],
  ['box', [0.012, 0.26, 0.012], [0.41, 1.01, 0.12], neon('#9b8cff')],
  ...[0.86, 0.98, 1.1].flatMap((y, fan): Part[] => [
    ['ring', [0.045, 0.006], [0.54, y, 0.183], neon(FAN_COLORS[fan] ?? TEAL)],
    ['cylinder', [0.012, 0.012, 0.01], [0.54, y, 0.183], '#48566b', { turn: FACING_FRONT }],
    ...[0, 1, 2].map((blade): Part => {
      // Three blades stand a third of a turn apart around the hub. Position and turn use the same
      // angle, with a minus sign because a positive turn runs the other way, so the long side of
      // each blade points outwards.
      const angle = (blade * 2 * Math.PI) / 3;
      const at = [0.54 + 0.022 * Math.sin(angle), y + 0.022 * Math.cos(angle), 0.183] as const;
      return ['box', [0.014, 0.03, 0.004], at, '#5d6c82', { turn: [0, 0.4, -angle] }];
    }),
  ]),
  ['ellipsoid', [0.008, 0.008, 0.008], [0.6, 1.208, 0.1], neon(TEAL)],
];

/**
 * The stand, band and ear cups take their x and z from here, so the whole set can be moved at
 * once.
 */
const HEADPHONES: Triple = [-0.59, 0, -0.2];
/**
 * The band is a half ring with its open side down. Its radius of 0.075 is also the distance of the
 * ear cups from the middle, so they hang at its ends.
 */
const headphones = (neon: Neon): readonly Part[] => [
  ['cylinder', [0.045, 0.05, 0.012], [HEADPHONES[0], 0.783, HEADPHONES[2]], '#747f8c'],
  ['cylinder', [0.009, 0.009, 0.27], [HEADPHONES[0], 0.92, HEADPHONES[2]], '#747f8c'],
  ['ring', [0.075, 0.012, Math.PI], [HEADPHONES[0], 0.98, HEADPHONES[2]], METAL],
  ...SIDES.flatMap((side): Part[] => [
    [
      'box',
      [0.035, 0.09, 0.06],
      [HEADPHONES[0] + side * 0.075, 0.95, HEADPHONES[2]],
      '#202633',
      { corner: 0.016 },
    ],
    ['box', [0.004, 0.05, 0.014], [HEADPHONES[0] + side * 0.094, 0.95, HEADPHONES[2]], neon(TEAL)],
  ]),
];

/**
 * The body leans by -0.2. The ring needs a quarter turn to lie around an upright body, and the
 * same -0.2 on top of that makes it follow the lean.
 */
const microphone = (neon: Neon): readonly Part[] => [
  ['cylinder', [0.045, 0.05, 0.014], [-0.53, 0.784, 0.17], METAL],
  ['cylinder', [0.008, 0.008, 0.12], [-0.53, 0.85, 0.17], '#747f8c'],
  ['cylinder', [0.028, 0.028, 0.105], [-0.53, 0.94, 0.165], '#343e4e', { turn: [-0.2, 0, 0] }],
  ['ellipsoid', [0.028, 0.024, 0.028], [-0.53, 0.99, 0.155], '#151a21'],
  ['ring', [0.042, 0.005], [-0.53, 0.94, 0.165], METAL, { turn: [Math.PI / 2 - 0.2, 0, 0] }],
  ['ellipsoid', [0.005, 0.005, 0.004], [-0.53, 0.93, 0.195], neon(TEAL)],
];

export function desk(tools: PropToolkit): PropBuilder {
  const { add, neon, painted, surface, wooden } = tools;
  return (group, _item, color) => {
    // The picture does not depend on the desk's colour, so a fixed key will do.
    const keys = painted('keyboard', [512, 160], paintKeys);
    // The same picture serves as colour and as glow. With white as the emissive colour, the keys
    // shine in the colours they were painted in.
    const keyboard = surface(
      { map: keys, emissiveMap: keys, emissive: '#ffffff', emissiveIntensity: 0.35, roughness: 0.7 },
      0,
    );
    add(group, [
      ...wooden(woodwork(color)),
      ...frame(neon),
      ...peripherals(neon),
      ['plane', [0.51, 0.16], [-0.16, 0.804, 0.17], keyboard, { turn: [-Math.PI / 2, 0, 0] }],
      ...computer(neon),
      ...headphones(neon),
      ...microphone(neon),
    ]);
    // The front of the panel is at z -0.2125, and the screen lies just before it. Being 0.04
    // smaller than the panel in both directions, it leaves an even border of 0.02.
    tools.addDashboardScreen(group, [0.76, 0.39], [-0.14, 1.08, -0.211]);
    tools.addHalos(group, { at: [-0.14, 1.08, 0], size: 1.6, color: '#45b8b0', strength: 0.2 });
  };
}
