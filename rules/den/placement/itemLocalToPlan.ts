import type { DenItem } from '#contract/places/denLayout.ts';
import { roundTo } from '../../rooms/floor.ts';
import type { SeatPoint } from '../../rooms/seatLayout.ts';

/** Returns the point on the floor plan that is `dx` to the side and `dz` in front of the middle of a piece. */
export function itemLocalToPlan(
  { x, z, rot }: Pick<DenItem, 'x' | 'z' | 'rot'>,
  dx: number,
  dz: number,
): SeatPoint {
  const angle = (rot * Math.PI) / 2;
  return [
    roundTo(x + dx * Math.cos(angle) + dz * Math.sin(angle), 3),
    roundTo(z - dx * Math.sin(angle) + dz * Math.cos(angle), 3),
  ];
}
