import type { ActivitySharing } from '#contract/people/activity.ts';
import type { SpotifyActivity } from '#contract/people/presence.ts';

/** Used until the server has sent the user's own choice. */
export const DEFAULT_SHARING: ActivitySharing = { enabled: true, friends: true, serverIds: [] };

/** True if anyone can see what the user is doing. */
export const isShared = ({ enabled, friends, serverIds }: ActivitySharing): boolean =>
  enabled && (friends || serverIds.length > 0);

/** Returns the part of the user's activity that the server receives. Single games and apps can be hidden, but not music. */
export function getSharedActivity(
  { game, spotify, sharing }: Doing,
  hiddenActivities: readonly string[],
): { readonly game: string | null; readonly track: SpotifyActivity | null } {
  if (!isShared(sharing)) return { game: null, track: null };
  return { game: game !== null && hiddenActivities.includes(game) ? null : game, track: spotify };
}

type Doing = {
  readonly game: string | null;
  readonly spotify: SpotifyActivity | null;
  readonly sharing: ActivitySharing;
};
