const clamp = (value: number, least: number, most: number) => Math.min(most, Math.max(least, value));

/**
 * Converts a setting from 0 to 2 to a volume. Up to 1 it follows human hearing, with finer steps for quiet
 * sounds. Above 1 it is linear.
 */
export function volumeCurve(setting = 1): number {
  const volume = clamp(setting, 0, 2);
  return volume <= 1 ? volume ** 3 : volume;
}

/** Returns the settings key for the volume of a user's shared screen. The key for their voice is the user id. */
export const streamVolumeKey = (userId: string) => `${userId}:stream`;

/** Returns the volume of someone at this distance. They get quieter, but can always be understood. */
export const softFalloff = (metres: number) => 1 - 0.65 * clamp((metres - 2) / 8, 0, 1);

/** Returns the volume of music that plays in the room at this distance. From far away, it can hardly be heard. */
export const proximityGain = (metres: number) => Math.max(0.06, (1 - clamp((metres - 2) / 14, 0, 1)) ** 2);

type Nearness = { readonly channelId: string | null; readonly factors: ReadonlyMap<string, number> };
let nearness: Nearness = { channelId: null, factors: new Map() };

/** Sets how loud the others sound in a channel's 3D room, by user id. Pass null when the user has left the room. */
export function setProximityVolumes(channelId: string | null, factors: ReadonlyMap<string, number>): void {
  nearness = { channelId, factors };
}

export const proximityFactor = (channelId: string, userId: string): number =>
  (nearness.channelId === channelId ? nearness.factors.get(userId) : undefined) ?? 1;
