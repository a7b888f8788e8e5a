import type { RoomAvatar } from '#contract/loungeHub.ts';
import type { FloorPoint } from '#rules/rooms/floor.ts';
import { proximityGain, softFalloff } from '#voice/playback/volumes.ts';

/** How loud people are in a room, by user id, from 0 to 1. */
export type Nearness = ReadonlyMap<string, number>;

type Heard = {
  readonly self: RoomAvatar;
  readonly avatars: Iterable<RoomAvatar>;
  /** Where a den's music comes from, and who makes it: those in the call who are not in the room. */
  readonly music?: { readonly from: FloorPoint; readonly by: readonly string[] };
};

const distance = (one: FloorPoint, other: FloorPoint) => Math.hypot(one.x - other.x, one.z - other.z);

/** How loud everybody is for the one who stands at `self`. */
export function nearnessFrom({ self, avatars, music }: Heard): Nearness {
  const factors = new Map<string, number>();
  for (const avatar of avatars) factors.set(avatar.userId, softFalloff(distance(self, avatar)));
  factors.set(self.userId, 1);
  for (const userId of music?.by ?? []) {
    if (music && !factors.has(userId)) factors.set(userId, proximityGain(distance(self, music.from)));
  }
  return factors;
}

/** Smaller differences cannot be heard. */
const HEARD = 0.01;

export const soundsAlike = (one: Nearness, other: Nearness): boolean =>
  one.size === other.size &&
  [...one].every(([userId, factor]) => Math.abs(factor - (other.get(userId) ?? -1)) < HEARD);
