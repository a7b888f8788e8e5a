/** A point on a room's floor, in metres. The origin is in the middle. */
export type FloorPoint = { readonly x: number; readonly z: number };

/** Half the width and half the depth of the area where people can walk. */
export type FloorBounds = { readonly x: number; readonly z: number };

/** The floor of the largest room. Positions beyond it are always invalid. */
export const LARGEST_FLOOR: FloorBounds = { x: 34, z: 34 };

/** Clamps a number to the range from −`limit` to `limit`. */
export const clampTo = (value: number, limit: number): number => Math.max(-limit, Math.min(limit, value));

/** Returns the direction from one point to another. 0 faces +z, π/2 faces +x. */
export const getHeadingTo = (from: FloorPoint, to: FloorPoint): number =>
  Math.atan2(to.x - from.x, to.z - from.z);

/** Normalizes an angle to the range from −π to π. */
export const getShortestTurn = (angle: number): number => Math.atan2(Math.sin(angle), Math.cos(angle));

export const getPointBeside = ({ x, z }: FloorPoint, heading: number, metres: number): FloorPoint => ({
  x: x + Math.sin(heading) * metres,
  z: z + Math.cos(heading) * metres,
});

/** Rounds halves away from zero, so that mirrored positions stay mirrored. Never returns −0. */
export function roundTo(value: number, decimals: number): number {
  const scale = 10 ** decimals;
  return (Math.sign(value) * Math.round(Math.abs(value) * scale)) / scale + 0;
}

/** Returns the points at this distance from someone. Each turn is relative to the direction they face, in radians. */
export const getPointsAround = (
  from: FloorPoint,
  heading: number,
  distance: number,
  turns: readonly number[],
): readonly FloorPoint[] => turns.map(turn => getPointBeside(from, heading + turn, distance));

export const toRadians = (degrees: number): number => (degrees * Math.PI) / 180;
