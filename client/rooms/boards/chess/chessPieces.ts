/*
 * Builds the chess pieces from simple parts. Every kind has the same turned trunk, scaled to its
 * height, and a head of its own that is modelled from zero and then raised to the shoulders.
 * `chessPieceMesh` joins the two and hands them to the cache with the colours of the side. The
 * knight is the one kind whose mesh is also rotated.
 */
import type { Mesh } from 'three';
import type { ChessPiece } from '#rules/tablegames/chess/chessBoard.ts';
import { mirrorList, type Piece, type Triple } from '#scene/pieces.ts';
import { BOARD_COLORS } from '../board/boardColors.ts';
import type { MeshCache } from '../board/meshCache.ts';
import { block, flatRing, turned } from '../board/shapes.ts';
import { type ChessKind, getChessKind, getChessSide } from './chessKinds.ts';

type Paint = 'body' | 'trim' | 'eye';
type Part = Piece<'ball', Paint>;
type Model = {
  /** Height of the shoulders above the board. The head starts there. */
  readonly height: number;
  /** Radius at the shoulders. */
  readonly top: number;
  readonly head: readonly Part[];
};

/**
 * Indexed by side, so ivory for player 0 must come first.
 */
const COLORS = [
  { body: BOARD_COLORS.ivory, trim: '#dcc59a', eye: '#3a2a20' },
  { body: BOARD_COLORS.ebony, trim: '#6b5040', eye: '#f1dcb4' },
] as const;
const ROUGHNESS = 0.45;
/** Knights are turned half to the side, so that their heads are recognisable from above. */
const KNIGHT_HEADING = 0.95;

/**
 * A single number gives a round ball, and a triple stretches it along x, y and z.
 */
const ballAt = (at: Triple, size: number | Triple, paint: Paint = 'body'): Part => [
  'ball',
  paint,
  at,
  typeof size === 'number' ? [size, size, size] : size,
];

/**
 * Spreads parts evenly on a circle, starting at +z. With a count of 4, the turns are 0, 90, 180
 * and 270 degrees, so the rook's blocks stand at +z, +x, −z and −x.
 */
const around = (count: number, radius: number, make: (x: number, z: number) => Part): Part[] =>
  Array.from({ length: count }, (_, at) => {
    const turn = (at / count) * 2 * Math.PI;
    return make(radius * Math.sin(turn), radius * Math.cos(turn));
  });

/**
 * Each row is the height, the depth and the size of a ball. The list runs from the top of the head
 * down the back of the neck.
 */
const MANE = [
  [0.106, 0.012, 0.011],
  [0.094, 0.028, 0.0135],
  [0.074, 0.037, 0.0145],
  [0.05, 0.041, 0.0145],
  [0.026, 0.041, 0.013],
] as const;

/**
 * The head looks towards −z, which is away from player 0: the muzzle is at z = −0.04 and the mane
 * at positive z. The rotation in `chessPieceMesh` relies on this direction.
 */
const KNIGHT_HEAD: readonly Part[] = [
  ballAt([0, 0.026, 0.008], [0.031, 0.054, 0.035]),
  ballAt([0, 0.074, -0.004], [0.03, 0.033, 0.038]),
  [block([0.043, 0.041, 0.074], 0.019), 'body', [0, 0.061, -0.04], undefined, [-0.32, 0, 0]],
  ...mirrorList((side): Part[] => [
    [
      turned(
        [
          [0.011, 0],
          [0.009, 0.014],
          [0, 0.03],
        ],
        12,
      ),
      'body',
      [side * 0.014, 0.098, 0.004],
      undefined,
      [0.1, 0, -side * 0.16],
    ],
    ballAt([side * 0.0245, 0.078, -0.022], 0.0066, 'eye'),
  ]),
  ...MANE.map(([y, z, size]) => ballAt([0, y, z], size, 'trim')),
];

/** The parts of a head are positioned relative to the shoulders. */
const MODELS: Readonly<Record<ChessKind, Model>> = {
  p: { height: 0.06, top: 0.024, head: [ballAt([0, 0.02, 0], 0.032)] },
  r: {
    height: 0.1,
    top: 0.044,
    head: [
      [
        turned([
          [0, 0],
          [0.043, 0],
          [0.045, 0.012],
          [0, 0.012],
        ]),
        'body',
        [0, -0.003, 0],
      ],
      ...around(4, 0.031, (x, z) => [block([0.03, 0.026, 0.03], 0.008), 'body', [x, 0.017, z]]),
    ],
  },
  n: { height: 0.06, top: 0.036, head: KNIGHT_HEAD },
  b: {
    height: 0.1,
    top: 0.026,
    head: [
      ballAt([0, 0.03, 0], [0.031, 0.042, 0.031]),
      ballAt([0, 0.075, 0], 0.011),
      [flatRing(0.0285, 0.0028), 'trim', [0, 0.036, 0], undefined, [-0.5, 0, 0]],
    ],
  },
  q: {
    height: 0.12,
    top: 0.03,
    head: [
      [
        turned([
          [0, 0],
          [0.03, 0],
          [0.043, 0.026],
          [0.036, 0.03],
          [0, 0.03],
        ]),
        'body',
        [0, -0.004, 0],
      ],
      ...around(8, 0.038, (x, z) => ballAt([x, 0.029, z], 0.0105)),
      ballAt([0, 0.034, 0], 0.02),
    ],
  },
  k: {
    height: 0.13,
    top: 0.033,
    head: [
      [
        turned([
          [0, 0],
          [0.03, 0],
          [0.044, 0.024],
          [0.04, 0.032],
          [0.02, 0.038],
          [0, 0.04],
        ]),
        'body',
        [0, -0.004, 0],
      ],
      [block([0.017, 0.054, 0.017], 0.006), 'body', [0, 0.056, 0]],
      [block([0.046, 0.017, 0.017], 0.006), 'body', [0, 0.06, 0]],
    ],
  },
};

/**
 * Radius of the narrowest part of the trunk, below the collar.
 */
const NECK = 0.027;

/**
 * Profile points are a radius and a height. The foot has fixed heights up to 0.044, so all kinds
 * stand on the same base, while the neck and collar follow `height`. For the king (0.13), the
 * collar is widest at 0.84 × 0.13 = 0.1092. The profile starts and ends at radius 0, which closes
 * the bottom and the top.
 */
const trunk = ({ height, top }: Model): Part => [
  turned([
    [0, 0],
    [0.056, 0],
    [0.061, 0.004],
    [0.061, 0.012],
    [0.056, 0.017],
    [0.048, 0.023],
    [0.038, 0.032],
    [NECK + 0.005, 0.044],
    [NECK, 0.6 * height + 0.012],
    [NECK - 0.001, 0.78 * height],
    [0.037, 0.81 * height],
    [0.041, 0.84 * height],
    [0.037, 0.875 * height],
    [top, 0.89 * height],
    [top, height - 0.004],
    [top - 0.005, height],
    [0, height],
  ]),
  'body',
  [0, 0, 0],
];

/**
 * Returns a new part, because the parts in `MODELS` are shared by all pieces of a kind. The king's
 * upright block at 0.056 ends up at 0.056 + 0.13 = 0.186.
 */
const raisePart = ([shape, paint, [x, y, z], size, turn]: Part, by: number): Part => [
  shape,
  paint,
  [x, y + by, z],
  size,
  turn,
];

/** Creates a chess piece that faces the right way for its player. */
export function chessPieceMesh(cache: MeshCache, piece: ChessPiece): Mesh {
  const kind = getChessKind(piece);
  const player = getChessSide(piece);
  const model = MODELS[kind];
  const parts = [trunk(model), ...model.head.map(part => raisePart(part, model.height))];
  // The key is the letter with its case, so the two sides, which differ in colour, don't share a
  // figure.
  const mesh = cache.figure(piece, { parts, colors: COLORS[player], roughness: ROUGHNESS });
  // Adding half a turn for player 1 makes that knight face the other way. The rotation is set on
  // the mesh and not in the parts.
  if (kind === 'n') mesh.rotation.y = KNIGHT_HEADING + player * Math.PI;
  return mesh;
}
