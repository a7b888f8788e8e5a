/** Rules for how loud somebody is heard. */

const clamp = (value: number, least: number, most: number) => Math.min(most, Math.max(least, value));

/** A setting from 0 to 2 as the ear expects it: finer steps where it is quiet, and a plain boost above 1. */
export function volumeCurve(setting = 1): number {
  const volume = clamp(setting, 0, 2);
  return volume <= 1 ? volume ** 3 : volume;
}

/** The settings' key for the volume of a user's shared screen; that of their voice is the user id. */
export const streamVolumeKey = (userId: string) => `${userId}:stream`;

/** How loud somebody so many metres away is: quieter with the distance, yet never out of the talk. */
export const softFalloff = (metres: number) => 1 - 0.65 * clamp((metres - 2) / 8, 0, 1);

/** The same for what plays in the room: far away it is hardly there. */
export const proximityGain = (metres: number) => Math.max(0.06, (1 - clamp((metres - 2) / 14, 0, 1)) ** 2);

type Nearness = { readonly channelId: string | null; readonly factors: ReadonlyMap<string, number> };
let nearness: Nearness = { channelId: null, factors: new Map() };

/** How loud the others are inside a channel's 3D room, by user id; null when nobody is in a room any more. */
export function setProximityVolumes(channelId: string | null, factors: ReadonlyMap<string, number>): void {
  nearness = { channelId, factors };
}

export const proximityFactor = (channelId: string, userId: string): number =>
  (nearness.channelId === channelId ? nearness.factors.get(userId) : undefined) ?? 1;
