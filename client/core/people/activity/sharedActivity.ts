import type { ActivitySharing } from '#contract/people/activity.ts';
import type { SpotifyActivity } from '#contract/people/presence.ts';

/** Until the server has told the user's own choice. */
export const DEFAULT_SHARING: ActivitySharing = { enabled: true, friends: true, serverIds: [] };

/** Whether anybody at all may see what the user does. */
export const isShared = ({ enabled, friends, serverIds }: ActivitySharing): boolean =>
  enabled && (friends || serverIds.length > 0);

/** What goes to the server of what the user does. Titles can be hidden one by one, music cannot. */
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
