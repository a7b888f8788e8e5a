/*
 * Finds up to 20 places where people can appear in a den. It lays a one-metre grid over the room,
 * drops the points that are too close to furniture, interior walls or seats, and sorts the rest by
 * distance from the middle. The list is empty if nothing is free.
 */
import type { DenItem, DenLayout, DenWall } from '#contract/places/denLayout.ts';
import type { EntrySpot } from '../../rooms/entrySpots.ts';
import { type FloorPoint, getHeadingTo } from '../../rooms/floor.ts';
import { DEN_CATALOG } from '../furniture/catalog.ts';
import { isKnownItem } from '../furniture/itemFields.ts';
import { turnedFootprint } from '../placement/quarterTurns.ts';
import { denHalfSize } from '../room/size.ts';
import { denTv } from '../room/tv.ts';
import { denSeats } from './denSeats.ts';

/** Half the width of a standing person, with a little space. */
const ELBOW_ROOM = 0.4;

const isOnItem = ({ x, z }: FloorPoint, item: DenItem): boolean => {
  // An unknown type has no catalogue entry to measure, so it blocks nothing.
  if (!isKnownItem(item)) return false;
  const entry = DEN_CATALOG[item.type];
  // A game table blocks its spot even if its entry is passable.
  if (entry.passable && item.type !== 'gameTable') return false;
  const [width, depth] = turnedFootprint(entry, item.rot);
  return Math.abs(x - item.x) < width / 2 + ELBOW_ROOM && Math.abs(z - item.z) < depth / 2 + ELBOW_ROOM;
};

/**
 * Doorways block too, so nobody arrives in an opening. A wall from (-2, 2) to (2, 2) rules out z
 * between 1.6 and 2.4.
 */
const isOnWall = ({ x, z }: FloorPoint, { x1, z1, x2, z2 }: DenWall): boolean =>
  x > Math.min(x1, x2) - ELBOW_ROOM &&
  x < Math.max(x1, x2) + ELBOW_ROOM &&
  z > Math.min(z1, z2) - ELBOW_ROOM &&
  z < Math.max(z1, z2) + ELBOW_ROOM;

/** Returns free spots where people appear when they enter a den, from the middle outwards. Everyone faces the TV. */
export function denEntrySpots(den: DenLayout): readonly EntrySpot[] {
  // A 12 m room gives 5, so `steps` runs from -5 to 5 and the grid has 121 points.
  const reach = Math.floor(denHalfSize(den) - 1);
  const steps = Array.from({ length: 2 * reach + 1 }, (_, index) => index - reach);
  const seats = denSeats(den);
  const tv = denTv(den);
  return steps
    .flatMap(x => steps.map(z => ({ x, z })))
    .filter(
      spot =>
        !den.items.some(item => isOnItem(spot, item)) &&
        !den.walls?.some(wall => isOnWall(spot, wall)) &&
        !seats.some(seat => Math.hypot(seat.x - spot.x, seat.z - spot.z) < 0.85),
    )
    .sort((one, other) => Math.hypot(one.x, one.z) - Math.hypot(other.x, other.z))
    .slice(0, 20)
    .map(spot => ({ ...spot, heading: getHeadingTo(spot, tv) }));
}
