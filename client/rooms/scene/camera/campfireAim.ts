import { MathUtils } from 'three';
import { CAMPFIRE_BENCH_RADIUS, CAMPFIRE_PLATFORM } from '#rules/rooms/campfire.ts';
import { type FloorPoint, getHeadingTo, getShortestTurn, toRadians } from '#rules/rooms/floor.ts';
import { JUST_AHEAD, type SeatedAim } from './views.ts';

/** The position of the television, at the edge of the clearing. */
const SCREEN: FloorPoint = { x: 0, z: -9 };
/** The camera turns at most this far away from the screen, towards the fire. The screen is still fully visible. */
const BESIDE = toRadians(18);

const TO_SCREEN: SeatedAim = { ...JUST_AHEAD, ahead: 3.8, height: 1.9 };
/** The view from the covered stage: below the rafters, and above the heads of the people behind. */
const UNDER_ROOF: SeatedAim = { ahead: 2, height: 1, behind: 1.6, rise: 2.1 };

/**
 * Returns the view from a seat at the campfire. From a log, people see the film over the fire, unless
 * the screen is behind them.
 */
export function getCampfireAim(seat: FloorPoint, heading: number): SeatedAim {
  const { x, z, depth } = CAMPFIRE_PLATFORM;
  if (Math.hypot(seat.x - x, seat.z - z) < depth / 2) return UNDER_ROOF;
  const turn = getShortestTurn(getHeadingTo(seat, SCREEN) - heading);
  const isAtFire = Math.hypot(seat.x, seat.z) < CAMPFIRE_BENCH_RADIUS + 1;
  if (!isAtFire || Math.abs(turn) > Math.PI / 2) return JUST_AHEAD;
  return { ...TO_SCREEN, heading: heading + turn - MathUtils.clamp(turn, -BESIDE, BESIDE) };
}
