import type { ActivityMap } from '#contract/people/presence.ts';
import type { PublicUser } from '#contract/people/session.ts';

/** A friend has begun to play. */
export type GameStart = { readonly friend: PublicUser; readonly game: string };

/** The friends who play something else than before. */
export function gamesStarted(
  before: ActivityMap,
  now: ActivityMap,
  friends: readonly PublicUser[],
): readonly GameStart[] {
  return friends.flatMap(friend => {
    const game = now[friend.id];
    return game && game !== before[friend.id] ? [{ friend, game }] : [];
  });
}

/** The same friend with the same game is news again after half an hour. */
export const isRecent = (toldAt: number | undefined) =>
  toldAt !== undefined && Date.now() - toldAt < 30 * 60_000;
