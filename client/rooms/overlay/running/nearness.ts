import type { RoomAvatar } from '#contract/loungeHub.ts';
import type { FloorPoint } from '#rules/rooms/floor.ts';
import { proximityGain, softFalloff } from '#voice/playback/volumes.ts';

/** The volume of each person in a room, by user ID, from 0 to 1. */
export type Nearness = ReadonlyMap<string, number>;

type NearnessOptions = {
  readonly self: RoomAvatar;
  readonly avatars: Iterable<RoomAvatar>;
  /**
   * The position of a den's record player, and the users whose sound comes from there unless they
   * have an avatar in the room.
   */
  readonly music?: { readonly from: FloorPoint; readonly by: readonly string[] };
};

const distance = (one: FloorPoint, other: FloorPoint) => Math.hypot(one.x - other.x, one.z - other.z);

/** Returns the volume of everyone at the position of `self`. */
export function getNearness({ self, avatars, music }: NearnessOptions): Nearness {
  const factors = new Map<string, number>();
  for (const avatar of avatars) factors.set(avatar.userId, softFalloff(distance(self, avatar)));
  factors.set(self.userId, 1);
  for (const userId of music?.by ?? []) {
    if (music && !factors.has(userId)) factors.set(userId, proximityGain(distance(self, music.from)));
  }
  return factors;
}

/** Smaller differences in volume can't be heard. */
const MIN_DIFFERENCE = 0.01;

export const isSimilarNearness = (one: Nearness, other: Nearness): boolean =>
  one.size === other.size &&
  [...one].every(([userId, factor]) => Math.abs(factor - (other.get(userId) ?? -1)) < MIN_DIFFERENCE);
