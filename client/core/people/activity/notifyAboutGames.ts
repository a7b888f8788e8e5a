import { create } from 'zustand';
import type { ActivityMap } from '#contract/people/presence.ts';
import type { PublicUser } from '#contract/people/session.ts';
import { singleFlight } from '../../async.ts';
import { notifyDesktop } from '../../notifications/notify.ts';
import { api } from '../../requests/api.ts';
import { useAuth } from '../../session/auth.ts';
import { useSettings } from '../../settings/settings.ts';
import { getMsSince } from '../../time/getMsSince.ts';
import { friendsNow } from '../friends.ts';

/** A friend has begun to play. */
export type GameStart = { readonly friend: PublicUser; readonly game: string };

/** The friends who play something else than before. */
function gamesStarted(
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
const isRecent = (toldAt = 0) => getMsSince(toldAt) < 30 * 60_000;

type GamePing = { readonly ping: GameStart | null; dismiss(): void };

const SHOWN_MS = 20_000;

/** "A friend is playing something that you play too." */
export const useGamePing = create<GamePing>()(set => ({ ping: null, dismiss: () => set({ ping: null }) }));

/** The games the signed-in user plays; null until they have been loaded. */
let playedGames: Set<string> | null = null;
/** The first activities after the start tell what went on before, not what has begun. */
let knowsActivities = false;
/** When each friend and game was last told of. */
const toldAt = new Map<string, number>();
let dismissTimer: ReturnType<typeof setTimeout> | undefined;

const isWanted = () => useSettings.getState().gameActivityNotifications;
const signedInId = () => useAuth.getState().user?.id;

/** Looks at what friends have begun to play since the last activities. */
export function notifyAboutGames(before: ActivityMap, now: ActivityMap): void {
  const isFirst = !knowsActivities;
  knowsActivities = true;
  const userId = signedInId();
  if (!userId) return;
  const ownGame = now[userId];
  if (ownGame) {
    playedGames?.add(ownGame);
    return;
  }
  if (isFirst || !isWanted()) return;
  for (const start of gamesStarted(before, now, friendsNow())) {
    if (!isRecent(toldAt.get(keyOf(start)))) void pingIfPlayed(start, userId);
  }
}

const keyOf = ({ friend, game }: { readonly friend: PublicUser; readonly game: string }) =>
  `${friend.id}:${game}`;

/** A failure counts as no games, and the next start tries again. */
const loadPlayedGames = singleFlight(async () => {
  const userId = signedInId();
  if (!playedGames && userId) {
    const played = await api.userActivity(userId).catch(() => null);
    if (played) playedGames = new Set(played.map(({ game }) => game));
  }
  return playedGames;
});

async function pingIfPlayed(start: GameStart, userId: string): Promise<void> {
  const played = await loadPlayedGames();
  const isFree = useGamePing.getState().ping === null;
  if (!played?.has(start.game) || !isFree || !isWanted() || signedInId() !== userId) return;

  toldAt.set(keyOf(start), Date.now());
  useGamePing.setState({ ping: start });
  notifyDesktop({
    title: `${start.friend.displayName} is playing ${start.game}`,
    body: 'You play it too. Join in?',
    silent: true,
  });
  clearTimeout(dismissTimer);
  dismissTimer = setTimeout(useGamePing.getState().dismiss, SHOWN_MS);
}

useSettings.subscribe((now, before) => {
  if (!before.gameActivityNotifications || now.gameActivityNotifications) return;
  clearTimeout(dismissTimer);
  useGamePing.getState().dismiss();
});
