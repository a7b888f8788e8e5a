import { cord } from '../shapes/cord.ts';
import { overlay } from '../shapes/cut.ts';
import { dot } from '../shapes/eggs.ts';
import { both, flattenPieces, type Paint, type Piece, type Pieces, paint } from '../shapes/pieces.ts';
import { ball, below, intersect, type Row, type Solid } from '../shapes/solids.ts';
import { type Head, moveOut, onFace, skinTone } from './skull.ts';

type LineOptions = {
  readonly lift?: number;
  readonly on?: Solid;
};
/** Draws a line on the face through points [x, y, half thickness]. */
export const faceLine = (
  color: Paint,
  head: Head,
  points: readonly Row[],
  { lift = 0.2, on }: LineOptions = {},
): Piece =>
  cord(
    color,
    points.map(([x = 0, y = 0, r = 0]) => [
      ...moveOut(onFace(head, x, y, on), r * head.R * lift).p,
      r * head.R,
    ]),
    { sides: 8, steps: 4 },
  );

export const INK = '#1d1420';
/** Mouths as lines, through points relative to the middle of the mouth. */
const MOUTHS = {
  smile: [
    [-0.15, 0, 0.02],
    [-0.09, -0.085, 0.024],
    [0, -0.12, 0.025],
    [0.09, -0.085, 0.024],
    [0.15, 0, 0.02],
  ],
  small: [
    [-0.08, -0.04, 0.018],
    [0, -0.075, 0.022],
    [0.08, -0.04, 0.018],
  ],
  cat: [
    [-0.16, -0.02, 0.016],
    [-0.13, -0.07, 0.019],
    [-0.08, -0.09, 0.02],
    [-0.03, -0.065, 0.019],
    [0, -0.01, 0.018],
    [0.03, -0.065, 0.019],
    [0.08, -0.09, 0.02],
    [0.13, -0.07, 0.019],
    [0.16, -0.02, 0.016],
  ],
  side: [
    [-0.08, -0.07, 0.018],
    [0.04, -0.08, 0.022],
    [0.15, -0.01, 0.018],
  ],
  flat: [
    [-0.07, -0.05, 0.018],
    [0.07, -0.05, 0.018],
  ],
} as const;

type Face = {
  readonly skin?: Paint;
  readonly brow?: Paint;
  readonly lash?: Paint;
  readonly iris?: Paint;
  readonly lids?: Paint;
  readonly eyes?: string;
  readonly blush?: string | null;
  readonly mouth?: keyof typeof MOUTHS | 'open' | 'none';
  /** Height of the eyes, half the distance between them, and their size. */
  readonly y?: number;
  readonly x?: number;
  readonly eye?: number;
  readonly nose?: number;
  /** Height of the eyebrows above the eyes, and how much higher their inner ends are. */
  readonly lift?: number;
  readonly tilt?: number;
  /** The surface under the face. Defaults to the bare head. */
  readonly on?: Solid;
};
/** Creates eyes, eyebrows, nose, mouth and cheeks. They are small, low and wide apart on all characters. */
export function face(head: Head, options: Face = {}): Piece[] {
  const { skin = skinTone('#e9b48f'), y = -0.05, nose = 1, mouth = 'smile', on } = options;
  const size = nose * head.R;
  return flattenPieces([
    ...both(side => halfFace(head, side, options)),
    nose ? dot(skin, onFace(head, 0, y - 0.1, on), 0.07 * size, 0.06 * size, 0.045 * size) : [],
    mouth === 'none' ? [] : mouth === 'open' ? laugh(head, y - 0.24, on) : smile(head, y - 0.24, mouth, on),
  ]);
}

/** Creates the eye, eyebrow and cheek of one side. */
function halfFace(head: Head, s: 1 | -1, options: Face): Pieces {
  const { brow, lash, iris, lids, eyes = INK, blush = '#f0644f', on } = options;
  const { y = -0.05, x = 0.37, eye = 1, lift = 0.25, tilt = 0.01 } = options;
  const { R } = head;
  const dark = paint('Eye', eyes, { roughness: 0.2 });
  const light = paint('EyeShine', '#ffffff', { glows: true });
  /** Creates something round on the face, from [x, y, distance from the face] and its radii. */
  const round = (color: Paint, [px = 0, py = 0, out = 0]: Row, [w = 0, h = 0, d = 0]: Row) =>
    dot(color, moveOut(onFace(head, px, py, on), out * R), w * R, h * R, d * R);

  const eyeball = round(dark, [s * x, y], [0.09 * eye, 0.135 * eye, 0.028]);
  const colored = iris && [
    // Each layer is far enough out that its edge doesn't cut through the layer below.
    round(iris, [s * x, y - 0.018 * eye, 0.021], [0.066 * eye, 0.09 * eye, 0.01]),
    round(dark, [s * x, y - 0.005 * eye, 0.03], [0.036 * eye, 0.052 * eye, 0.008]),
  ];
  const shine = round(
    light,
    [s * x + 0.035 * eye, y + 0.055 * eye, iris ? 0.036 : 0.023],
    [0.03 * eye, 0.033 * eye, 0.012],
  );
  const sleepyLid = lids && [
    round(lids, [s * x, y + 0.13 * eye], [0.12 * eye, 0.08 * eye, 0.042]),
    faceLine(
      dark,
      head,
      [
        [s * (x - 0.105 * eye), y + 0.06 * eye, 0.012],
        [s * x, y + 0.052 * eye, 0.015],
        [s * (x + 0.115 * eye), y + 0.065 * eye, 0.012],
      ],
      { lift: 2.6, on },
    ),
  ];
  const lashes =
    lash &&
    [
      [0.07, 0.1, 0.18, 0.19],
      [0.056, 0.02, 0.189, 0.09],
    ].map(([a = 0, b = 0, c = 0, d = 0]) =>
      faceLine(
        dark,
        head,
        [
          [s * (x + a), y + b * eye, 0.014],
          [s * (x + c), y + d * eye, 0.009],
        ],
        { on },
      ),
    );
  const eyebrow =
    brow &&
    faceLine(
      brow,
      head,
      [
        [s * (x - 0.1), y + lift + tilt, 0.021],
        [s * x, y + lift + 0.025 + tilt * 0.3, 0.028],
        [s * (x + 0.1), y + lift - tilt * 0.6, 0.019],
      ],
      { lift: 0.4, on },
    );
  const cheek =
    blush && round(paint('Blush', blush, { opacity: 0.26 }), [s * (x + 0.2), y - 0.19], [0.14, 0.125, 0.008]);
  return [eyeball, colored, shine, sleepyLid, lashes, eyebrow, cheek].flatMap(part => part || []);
}

const LIP = paint('Mouth', '#7a2a30');

/** Draws a mouth as a line. `middle` is its height on the face. */
const smile = (head: Head, middle: number, mouth: keyof typeof MOUTHS, on?: Solid): Piece =>
  faceLine(
    LIP,
    head,
    MOUTHS[mouth].map(([x, y, r]) => [x, middle + y, r]),
    { on },
  );

/** Creates an open mouth with a tongue. */
function laugh(head: Head, middle: number, surface = head.solid): Piece[] {
  const { R } = head;
  const at = (dy: number, w: number, h: number) =>
    ball(0, head.y + (middle + dy) * R, head.z + R, w * R, h * R, R * 0.6);
  const opening = intersect(0.02 * R, at(0, 0.15, 0.19), below(head.y + middle * R));
  const tongue = intersect(0.01 * R, at(0, 0.125, 0.165), at(-0.18, 0.1, 0.085));
  return [
    overlay(LIP, surface, opening, 0.005 * R, R * 0.03),
    overlay(paint('Tongue', '#ee7f86'), surface, tongue, 0.011 * R, R * 0.02),
  ];
}
