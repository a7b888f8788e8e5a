import { DIAGONAL_STEPS, getColumn, getRow, raysAlong, STRAIGHT_STEPS, squaresAt } from '../squareGrid.ts';

/** White pieces are upper case, black ones lower case. */
export const CHESS_PIECES = ['P', 'N', 'B', 'R', 'Q', 'K', 'p', 'n', 'b', 'r', 'q', 'k'] as const;

export type ChessPiece = (typeof CHESS_PIECES)[number];

/** 64 squares, rank by rank from white's side: a1 is 0, h1 is 7, a8 is 56. */
export type ChessBoard = readonly (ChessPiece | null)[];

/** 0 is white, 1 is black. */
export type ChessSide = 0 | 1;

/** 0 to 7 for the ranks 1 to 8. */
export const rankOf = getRow;

/** 0 to 7 for the files a to h. */
export const fileOf = getColumn;

const FILES = 'abcdefgh';

export const fileName = (square: number): string => FILES.charAt(fileOf(square));

/** Returns the algebraic name of a square, such as e4. */
export const squareName = (square: number): string => `${fileName(square)}${rankOf(square) + 1}`;

export const squareNamed = (name: string): number =>
  (Number(name.charAt(1)) - 1) * 8 + FILES.indexOf(name.charAt(0));

export const rookRays = raysAlong(STRAIGHT_STEPS);
export const bishopRays = raysAlong(DIAGONAL_STEPS);
export const queenRays = raysAlong([...STRAIGHT_STEPS, ...DIAGONAL_STEPS]);
export const kingSquares = squaresAt([...STRAIGHT_STEPS, ...DIAGONAL_STEPS]);
export const knightSquares = squaresAt([
  [2, 1],
  [1, 2],
  [-1, 2],
  [-2, 1],
  [-2, -1],
  [-1, -2],
  [1, -2],
  [2, -1],
]);

/** The squares where a pawn can capture: upwards for white, downwards for black. */
export const pawnCaptures = [
  squaresAt(DIAGONAL_STEPS.filter(([ranks]) => ranks > 0)),
  squaresAt(DIAGONAL_STEPS.filter(([ranks]) => ranks < 0)),
] as const;
