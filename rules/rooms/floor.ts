/** Metres on a room's floor, with the origin in its middle. */
export type FloorPoint = { readonly x: number; readonly z: number };

/** Half the sides of the rectangle around the origin in which people may walk. */
export type FloorBounds = { readonly x: number; readonly z: number };

/** The floor of the largest room. Nobody can be beyond it, whatever is said of them. */
export const LARGEST_FLOOR: FloorBounds = { x: 34, z: 34 };

/** The nearest number that is no further from 0 than the limit. */
export const clampTo = (value: number, limit: number): number => Math.max(-limit, Math.min(limit, value));

/** The direction from one point to another: 0 faces +z, π/2 faces +x. */
export const headingTo = (from: FloorPoint, to: FloorPoint): number =>
  Math.atan2(to.x - from.x, to.z - from.z);

/** The same turn or direction, the shortest way round: from −π to π. */
export const shortestTurn = (angle: number): number => Math.atan2(Math.sin(angle), Math.cos(angle));

/** The point so many metres from another, in a direction. */
export const besidePoint = ({ x, z }: FloorPoint, heading: number, metres: number): FloorPoint => ({
  x: x + Math.sin(heading) * metres,
  z: z + Math.cos(heading) * metres,
});

/** Rounds halves away from zero, so that mirrored places stay mirrored. Never −0. */
export function roundTo(value: number, decimals: number): number {
  const scale = 10 ** decimals;
  return (Math.sign(value) * Math.round(Math.abs(value) * scale)) / scale + 0;
}

/** The points at a distance from somebody, each some radians beside the way they face. */
export const pointsAround = (
  from: FloorPoint,
  heading: number,
  distance: number,
  turns: readonly number[],
): readonly FloorPoint[] => turns.map(turn => besidePoint(from, heading + turn, distance));

export const radians = (degrees: number): number => (degrees * Math.PI) / 180;
