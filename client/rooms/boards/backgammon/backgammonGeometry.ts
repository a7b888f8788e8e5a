import type { PlayerIndex } from '#contract/places/tableGames.ts';
import type { Triple } from '#scene/pieces.ts';

/** Where things are on the backgammon board, in metres. */
export const BACKGAMMON_GEOMETRY = {
  surface: 0.03,
  pointWidth: 0.098,
  pointLength: 0.46,
  checkerRadius: 0.045,
  barX: -0.07,
  trayX: 0.66,
  /** From the middle to where the points begin. */
  edgeZ: 0.56,
  trayZ: 0.3,
} as const;

const { surface, pointWidth, pointLength, checkerRadius, barX, trayX, edgeZ, trayZ } = BACKGAMMON_GEOMETRY;
const CHECKER_HEIGHT = 0.018;
const BAR_TOP = 0.041;
/** So many lie beside each other; more are pushed together. */
const MOST_APART = 5;

/** +1 on player 0's side of the board, −1 on the other. */
export const sideOf = (player: PlayerIndex): number => (player === 0 ? 1 : -1);
export const sideOfPoint = (point: number): number => (point < 12 ? 1 : -1);

/** A point's middle at the board's edge. Point 0 lies on player 0's right, and point 23 across from it. */
export function pointEdge(point: number): { readonly x: number; readonly z: number } {
  const place = point < 12 ? point : 23 - point;
  const x = place < 6 ? 0.56 - pointWidth * (place + 0.5) : -0.11 - pointWidth * (place - 6 + 0.5);
  return { x, z: sideOfPoint(point) * edgeZ };
}

/** The middle of a point's whole length, at a height. */
export function pointMiddle(point: number, y: number): Triple {
  const { x, z } = pointEdge(point);
  return [x, y, z - (sideOfPoint(point) * pointLength) / 2];
}

/** The foot of a checker on a point, counted from the edge. */
export function checkerAt(point: number, at: number, count: number): Triple {
  const { x, z } = pointEdge(point);
  const isTight = count > MOST_APART;
  const apart = isTight ? (pointLength - 2 * checkerRadius) / (count - 1) : 2 * checkerRadius;
  const inwards = checkerRadius + at * apart;
  return [x, surface + (isTight ? at * 0.001 : 0), z - sideOfPoint(point) * inwards];
}

/** Checkers on the bar lie on each other. */
export const barAt = (player: PlayerIndex, at: number): Triple => [
  barX,
  BAR_TOP + at * CHECKER_HEIGHT,
  sideOf(player) * 0.15,
];

/** Checkers that are off stand on edge in their player's tray. */
export const offAt = (player: PlayerIndex, at: number): Triple => [
  trayX,
  surface,
  sideOf(player) * (trayZ + 0.25 - at * 0.033),
];
