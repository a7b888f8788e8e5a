import type { PlayerIndex } from '#contract/places/tableGames.ts';
import type { Triple } from '#scene/pieces.ts';

/** In metres. */
export const BACKGAMMON_GEOMETRY = {
  surface: 0.03,
  pointWidth: 0.098,
  pointLength: 0.46,
  checkerRadius: 0.045,
  barX: -0.07,
  trayX: 0.66,
  /** Distance from the middle of the board to the base of the points. */
  edgeZ: 0.56,
  trayZ: 0.3,
} as const;

const { surface, pointWidth, pointLength, checkerRadius, barX, trayX, edgeZ, trayZ } = BACKGAMMON_GEOMETRY;
const CHECKER_HEIGHT = 0.018;
const BAR_TOP = 0.041;
/** Up to this many checkers fit on a point without overlapping. More are pushed together. */
const MAX_SIDE_BY_SIDE = 5;

/** Returns +1 for player 0's side of the board, and −1 for the other side. */
export const getSideSign = (player: PlayerIndex): number => (player === 0 ? 1 : -1);
export const getPointSide = (point: number): number => (point < 12 ? 1 : -1);

/**
 * Returns the middle of a point's base, at the edge of the board. Point 0 is on player 0's right, and point 23 is opposite.
 */
export function getPointEdge(point: number): { readonly x: number; readonly z: number } {
  const place = point < 12 ? point : 23 - point;
  const x = place < 6 ? 0.56 - pointWidth * (place + 0.5) : -0.11 - pointWidth * (place - 6 + 0.5);
  return { x, z: getPointSide(point) * edgeZ };
}

/** Returns the middle of a point's triangle, at height `y`. */
export function getPointMiddle(point: number, y: number): Triple {
  const { x, z } = getPointEdge(point);
  return [x, y, z - (getPointSide(point) * pointLength) / 2];
}

/**
 * Returns the centre of a checker's underside. `at` is the checker's index on its point, counted
 * from the edge of the board.
 */
export function getCheckerPosition(point: number, at: number, count: number): Triple {
  const { x, z } = getPointEdge(point);
  const isTight = count > MAX_SIDE_BY_SIDE;
  const apart = isTight ? (pointLength - 2 * checkerRadius) / (count - 1) : 2 * checkerRadius;
  const inwards = checkerRadius + at * apart;
  return [x, surface + (isTight ? at * 0.001 : 0), z - getPointSide(point) * inwards];
}

/** Returns the centre of a checker's underside on the bar, where checkers are stacked. */
export const getBarPosition = (player: PlayerIndex, at: number): Triple => [
  barX,
  BAR_TOP + at * CHECKER_HEIGHT,
  getSideSign(player) * 0.15,
];

/** Returns the position of a checker that is off the board. Such checkers stand on edge in their player's tray. */
export const getTrayPosition = (player: PlayerIndex, at: number): Triple => [
  trayX,
  surface,
  getSideSign(player) * (trayZ + 0.25 - at * 0.033),
];
