/** The 8 × 8 board of chess and draughts, with 64 squares row by row, and the lines that pieces move on. */

export const getRow = (square: number): number => Math.floor(square / 8);
export const getColumn = (square: number): number => square % 8;

export type Step = readonly [rows: number, columns: number];

export const STRAIGHT_STEPS: readonly Step[] = [
  [-1, 0],
  [1, 0],
  [0, -1],
  [0, 1],
];

export const DIAGONAL_STEPS: readonly Step[] = [
  [-1, -1],
  [-1, 1],
  [1, -1],
  [1, 1],
];

/** The squares in one direction, up to the edge of the board. */
export type Ray = readonly number[];

function rayFrom(square: number, [rows, columns]: Step): Ray {
  const squares: number[] = [];
  let row = getRow(square) + rows;
  let column = getColumn(square) + columns;
  while (row >= 0 && row < 8 && column >= 0 && column < 8) {
    squares.push(row * 8 + column);
    row += rows;
    column += columns;
  }
  return squares;
}

/** Calculates a list for every square in advance, because the move searches need them all the time. */
function forEverySquare<T>(listFor: (square: number) => readonly T[]): (square: number) => readonly T[] {
  const lists = Array.from({ length: 64 }, (_, square) => listFor(square));
  return square => lists[square] ?? [];
}

/** Returns a function that lists the lines from a square, for a piece that can move any distance in these directions. */
export const raysAlong = (steps: readonly Step[]) =>
  forEverySquare(square => steps.map(step => rayFrom(square, step)));

/** Returns a function that lists the squares that are one of these steps away from a square. */
export const squaresAt = (steps: readonly Step[]) =>
  forEverySquare(square => steps.flatMap(step => rayFrom(square, step).slice(0, 1)));
