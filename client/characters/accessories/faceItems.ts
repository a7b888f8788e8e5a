import { Path, type Shape } from 'three';
import { type AccessoryPieces, mirror } from './accessoryPieces.ts';
import type { Patch } from './press.ts';
import { bent, cloth, cord, cut } from './shapes.ts';

type FaceItem = {
  /** Modelled in head radii, around the point between the eyes. The eyes are 0.37 to each side. */
  readonly pieces: AccessoryPieces;
  /**
   * For items that cover the mouth: snouts and beaks are pressed in under them. Such items are modelled
   * around the middle of the head.
   */
  readonly press?: Patch;
};

const EYE = 0.37;
/** Turns each lens sideways, so that glasses follow the curve of the face. In radians. */
const YAW = 0.28;

/** Bridge over the nose, and arms back to the ears. */
const FRAME: AccessoryPieces = [
  [
    cord(
      [
        [-0.13, 0.05, 0.07],
        [0, 0.09, 0.1],
        [0.13, 0.05, 0.07],
      ],
      0.026,
    ),
    'main',
    [0, 0, 0],
  ],
  ...mirror(m => [
    [
      cord(
        [
          [0.63 * m, 0.07, -0.01],
          [0.89 * m, 0.07, -0.34],
          [1.01 * m, 0.04, -0.82],
        ],
        0.024,
      ),
      'main',
      [0, 0, 0],
    ],
  ]),
];

function square(outline: Shape): void {
  const box = (path: Path, x: number, y: number, edge: number) =>
    path
      .moveTo(-x + edge, -y)
      .lineTo(x - edge, -y)
      .quadraticCurveTo(x, -y, x, -y + edge)
      .lineTo(x, y - edge)
      .quadraticCurveTo(x, y, x - edge, y)
      .lineTo(-x + edge, y)
      .quadraticCurveTo(-x, y, -x, y - edge)
      .lineTo(-x, -y + edge)
      .quadraticCurveTo(-x, -y, -x + edge, -y);
  box(outline, 0.27, 0.22, 0.08);
  const window = new Path();
  box(window, 0.21, 0.16, 0.05);
  outline.holes.push(window);
}

/** The tip of a folded bandana. */
function triangle(outline: Shape): void {
  outline.moveTo(-0.55, 0.1).lineTo(0.55, 0.1).quadraticCurveTo(0.3, -0.25, 0.06, -0.55);
  outline.quadraticCurveTo(0, -0.6, -0.06, -0.55).quadraticCurveTo(-0.3, -0.25, -0.55, 0.1);
}

function heart(outline: Shape): void {
  outline.moveTo(0, -0.26).bezierCurveTo(-0.52, 0.04, -0.22, 0.4, 0, 0.17);
  outline.bezierCurveTo(0.22, 0.4, 0.52, 0.04, 0, -0.26);
}

const ROUND = [1.04, 0.96, 0.98] as const;
const MASK: Patch = { wide: 0.74, low: -0.98, high: -0.25 };
const BANDANA: Patch = { wide: 1.45, low: -1.2, high: -0.25 };

/** In the order of the names in `ACCESSORIES`. The first is "none". */
export const FACE_ITEMS: readonly FaceItem[] = [
  { pieces: [] },
  {
    pieces: [
      ...mirror(m => [['ring', 'main', [EYE * m, 0, 0.05], [0.27, 0.27, 0.3], [0, YAW * m, 0]]]),
      ...FRAME,
    ],
  },
  {
    pieces: [
      ...mirror(m => [
        ['sphere', 'dark', [EYE * m, 0, 0.05], [0.28, 0.21, 0.05], [0, YAW * m, 0]],
        ['ring', 'main', [EYE * m, 0, 0.05], [0.28, 0.21, 0.28], [0, YAW * m, 0]],
      ]),
      ...FRAME,
    ],
  },
  {
    pieces: [
      ...mirror(m => [[cut(heart, 0.07), 'main', [EYE * m, 0, 0.07], [1.05, 1.05, 1], [0, YAW * m, 0]]]),
      ...FRAME,
    ],
  },
  {
    pieces: [
      ...mirror(m => [[cut(square, 0.06), 'main', [EYE * m, 0, 0.06], [1, 1, 1], [0, YAW * m, 0]]]),
      ...FRAME,
    ],
  },
  {
    pieces: [
      [cloth(MASK, 0.1), 'main', [0, 0, 0], ROUND],
      ...mirror(m => [
        [
          cord(
            [
              [0.62 * m, -0.28, 0.72],
              [0.9 * m, -0.08, 0.46],
              [1.01 * m, 0.02, 0.1],
            ],
            0.02,
          ),
          'white',
          [0, 0, 0],
        ],
      ]),
    ],
    press: MASK,
  },
  {
    pieces: [
      [cloth(BANDANA, 0.09), 'main', [0, 0, 0], ROUND],
      [bent(cut(triangle, 0.05), { aside: -0.5 }), 'main', [0, -0.64, 0.78], [1, 1, 1], [0.2, 0, 0]],
    ],
    press: { ...BANDANA, wide: 1 },
  },
];
