/*
 * Lists the circles that the forest keeps free: a tree must stand at least 2.2 outside each
 * radius.
 */
import {
  CAMPFIRE_BLANKET_SPOT,
  CAMPFIRE_CHAIR_CIRCLE,
  CAMPFIRE_HILL,
  CAMPFIRE_PICNIC_SPOT,
  CAMPFIRE_PLATFORM,
  CAMPFIRE_TABLE_CENTRES,
} from '#rules/rooms/campfire.ts';
import type { FloorPoint } from '#rules/rooms/floor.ts';

type Clearing = FloorPoint & { readonly radius: number };

/**
 * South is +z, so a negative `by` moves the point north, as for the chair circle, where the tents
 * stand on that side.
 */
const getPointSouth = ({ x, z }: FloorPoint, by: number): FloorPoint => ({ x, z: z + by });

/** Areas of bare earth without trees. */
export const CLEARINGS: readonly Clearing[] = [
  { ...CAMPFIRE_TABLE_CENTRES[0], radius: 3.4 },
  { ...getPointSouth(CAMPFIRE_PLATFORM, 1.5), radius: 3.2 },
  { ...CAMPFIRE_PICNIC_SPOT, radius: 3 },
  { ...getPointSouth(CAMPFIRE_CHAIR_CIRCLE, -0.8), radius: 4.4 },
  { ...CAMPFIRE_BLANKET_SPOT, radius: 3 },
  { x: CAMPFIRE_HILL.x, z: CAMPFIRE_HILL.z, radius: 4 },
  { x: -1, z: 19.5, radius: 3.6 },
];
