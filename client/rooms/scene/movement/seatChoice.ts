import type { FloorPoint } from '#rules/rooms/floor.ts';
import type { Seating } from '../surroundings/seating.ts';
import { isBlocked, type Obstacle } from './obstacles.ts';

/** Maximum distance to a seat on which people can sit down, in metres. */
const SEAT_REACH = 2.2;
const STANDING_RADIUS = 0.28;
const PERSONAL_SPACE = 0.55;

/** Returns the distance to a seat in metres; infinite if the room doesn't have it. */
function seatDistance({ seats }: Pick<Seating, 'seats'>, seat: number, from: FloorPoint): number {
  const point = seats[seat];
  return point ? Math.hypot(point[0] - from.x, point[1] - from.z) : Infinity;
}

export const isSeatInReach = (seating: Pick<Seating, 'seats'>, seat: number, from: FloorPoint): boolean =>
  seatDistance(seating, seat, from) <= SEAT_REACH;

/** Returns the nearest free seat within reach, or null. */
export function findNearestFreeSeat(
  seating: Pick<Seating, 'seats'>,
  from: FloorPoint,
  taken: ReadonlySet<number>,
): number | null {
  let nearest: number | null = null;
  let least = SEAT_REACH;
  for (let seat = 0; seat < seating.seats.length; seat += 1) {
    const distance = seatDistance(seating, seat, from);
    if (distance > least || taken.has(seat)) continue;
    nearest = seat;
    least = distance;
  }
  return nearest;
}

type Room = { readonly seating: Seating; readonly obstacles: readonly Obstacle[] };

/** Returns where a person stands after getting up; undefined if there is no space around the seat. */
export function findStandUpSpot(
  { seating, obstacles }: Room,
  seat: number,
  others: readonly FloorPoint[],
): FloorPoint | undefined {
  const { bounds } = seating;
  return seating
    .standUpSpots(seat)
    .find(
      spot =>
        seating.isAlwaysClear ||
        (Math.abs(spot.x) <= bounds.x &&
          Math.abs(spot.z) <= bounds.z &&
          !isBlocked(obstacles, spot, STANDING_RADIUS) &&
          others.every(({ x, z }) => Math.hypot(x - spot.x, z - spot.z) >= PERSONAL_SPACE)),
    );
}
