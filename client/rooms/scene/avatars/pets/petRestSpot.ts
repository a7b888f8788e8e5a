import type { PetRestSpot } from '#characters/body/characterBody.ts';
import type { FloorPoint } from '#rules/rooms/floor.ts';
import type { PetSurface } from '#rules/rooms/seatLayout.ts';

/** Distance between the edge of a piece of furniture and the pet beside it, in metres. */
const BESIDE = 0.48;
const FARTHER = [0, 0.45, 0.9, 1.35];
const NO_FURNITURE = { width: 0.9, depth: 0.9 };

export type PetOwner = FloorPoint & {
  readonly heading: number;
  readonly seat: number;
  readonly isLying: boolean;
};

type Around = {
  readonly surface: PetSurface | undefined;
  readonly petScale: number;
  isTaken(seat: number): boolean;
  /** Returns true if there is space for a pet at this point. */
  isClear(x: number, y: number, z: number): boolean;
  ground(x: number, z: number): number;
};

/**
 * Finds a place for the pet of someone who sits or lies: on their furniture or beside it. Returns
 * null if there is no space.
 */
export function findPetRestSpot(owner: PetOwner, around: Around): PetRestSpot | null {
  const { surface, petScale, isTaken, isClear, ground } = around;
  const pose = owner.isLying ? 'lie' : 'sit';
  const { x, z, heading } = surface ?? owner;
  const { width, depth } = surface ?? NO_FURNITURE;
  const [cos, sin] = [Math.cos(heading), Math.sin(heading)];
  /**
   * Returns a point on the floor, or null if a pet has no space there. `across` and `ahead` are the distances from the
   * middle of the furniture, in metres.
   */
  const clearFloor = (across: number, ahead: number) => {
    const at = { x: x + across * cos + ahead * sin, z: z - across * sin + ahead * cos };
    const y = ground(at.x, at.z);
    return isClear(at.x, y, at.z) ? { ...at, y } : null;
  };

  if (surface && (surface.maxPetScale ?? Infinity) >= petScale)
    for (const { seat, ...spot } of surface.spots) {
      if (seat === owner.seat || isTaken(seat) || !isClear(spot.x, spot.y, spot.z)) continue;
      const across = (spot.x - x) * cos - (spot.z - z) * sin;
      const ahead = (spot.x - x) * sin + (spot.z - z) * cos;
      const exit =
        clearFloor(Math.sign(across) * (width / 2 + BESIDE), ahead) ?? clearFloor(across, depth / 2 + BESIDE);
      if (exit) return { ...spot, pose, exit };
    }

  for (const extra of FARTHER) {
    const across = width / 2 + BESIDE + extra;
    const ahead = depth / 2 + BESIDE + extra;
    for (const [u, v] of [
      [across, 0],
      [-across, 0],
      [across, 0.6 * ahead],
      [-across, 0.6 * ahead],
      [0, ahead],
      [0, -ahead],
    ] as const) {
      const spot = clearFloor(u, v);
      if (spot) return { ...spot, heading: owner.heading, pose };
    }
  }
  return null;
}
