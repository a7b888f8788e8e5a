/*
 * Connects the search for a pet's resting place to the contents of the room. `findPetPosition`
 * supplies `isClear`, which judges a single point, while `findPetRestSpot` proposes the points and
 * takes the first that fits. Points on the owner's furniture and points on the floor follow
 * different rules.
 */
import type { PetRestSpot } from '#characters/body/characterBody.ts';
import type { FloorPoint } from '#rules/rooms/floor.ts';
import { isBlocked } from '../../movement/obstacles.ts';
import type { RoomPlan } from '../../surroundings/roomPlan.ts';
import { findPetRestSpot, type PetOwner } from './petRestSpot.ts';

const FROM_WALLS = 0.4;
const FROM_PEOPLE = 0.65;
const FROM_PETS = 0.7;
const FROM_FURNITURE = 0.32;
const PET = { radius: 0.3, height: 0.6 };
const STEP = 0.05;

type Others = {
  /**
   * `people` and `pets` are gone through again for each tested point, so they must be iterable
   * more than once. A generator would be used up after the first pass.
   */
  readonly people: Iterable<FloorPoint>;
  /** The places where other pets rest. */
  readonly pets: Iterable<PetRestSpot>;
  isTaken(seat: number): boolean;
};

const isNear = (a: FloorPoint, x: number, z: number, distance: number) =>
  Math.hypot(a.x - x, a.z - z) < distance;

/** Finds a place in the room for the pet of a seated person. */
export function findPetPosition(
  { seating, obstacles, furniture }: RoomPlan,
  owner: PetOwner,
  { petScale, people, pets, isTaken }: Others & { readonly petScale: number },
): PetRestSpot | null {
  const surface = seating.petSurface(owner.seat);
  const { bounds, ground } = seating;

  function isClear(x: number, y: number, z: number): boolean {
    if (Math.abs(x) > bounds.x - FROM_WALLS || Math.abs(z) > bounds.z - FROM_WALLS) return false;
    for (const pet of pets) if (Math.abs(pet.y - y) < 0.3 && isNear(pet, x, z, FROM_PETS)) return false;
    for (const person of people) if (isNear(person, x, z, FROM_PEOPLE)) return false;
    // A point more than 0.2 m above the floor counts as being on the owner's furniture. Only then
    // may the pet overlap that piece's box, which is recognised by its centre.
    const isOnFurniture = surface !== undefined && y > ground(x, z) + 0.2;
    for (const { min, max } of furniture) {
      const isOwn =
        isOnFurniture &&
        Math.abs((min.x + max.x) / 2 - surface.x) < 0.01 &&
        Math.abs((min.z + max.z) / 2 - surface.z) < 0.01;
      // A box that ends at most 0.05 m above the pet's base doesn't block it: at y = 0.5, a top of
      // 0.52 is ignored.
      const isInWay =
        max.y > y + STEP &&
        min.y < y + PET.height &&
        x > min.x - FROM_FURNITURE &&
        x < max.x + FROM_FURNITURE &&
        z > min.z - FROM_FURNITURE &&
        z < max.z + FROM_FURNITURE;
      if (isInWay && !isOwn) return false;
    }
    // The obstacle check knows only x and z, so it can't tell a place on top of furniture from one
    // inside it.
    return isOnFurniture || !isBlocked(obstacles, { x, z }, PET.radius);
  }
  return findPetRestSpot(owner, { surface, petScale, isTaken, isClear, ground });
}
