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

export type GameStart = { readonly friend: PublicUser; readonly game: string };

/** Returns the friends who are playing something new. */
function findGameStarts(
  before: ActivityMap,
  now: ActivityMap,
  friends: readonly PublicUser[],
): readonly GameStart[] {
  return friends.flatMap(friend => {
    const game = now[friend.id];
    return game && game !== before[friend.id] ? [{ friend, game }] : [];
  });
}

/** The user is notified about the same friend and game again after half an hour. */
const isRecent = (notifiedAt = 0) => getMsSince(notifiedAt) < 30 * 60_000;

type GamePing = { readonly ping: GameStart | null; dismiss(): void };

const SHOWN_MS = 20_000;

/** The notice that a friend is playing something that the user plays, too. */
export const useGamePing = create<GamePing>()(set => ({ ping: null, dismiss: () => set({ ping: null }) }));

/** The games that the user plays. Null until loaded. */
let playedGames: Set<string> | null = null;
/**
 * False until the first activities have arrived. Those may have started long ago, so the user isn't notified about them.
 */
let knowsActivities = false;
/** When the user was last notified about each friend and game. */
const notifiedAt = new Map<string, number>();
let dismissTimer: ReturnType<typeof setTimeout> | undefined;

const isWanted = () => useSettings.getState().gameActivityNotifications;
const getUserId = () => useAuth.getState().user?.id;

/** Notifies the user about friends who have started a game between `before` and `now`. */
export function notifyAboutGames(before: ActivityMap, now: ActivityMap): void {
  const isFirst = !knowsActivities;
  knowsActivities = true;
  const userId = getUserId();
  if (!userId) return;
  const ownGame = now[userId];
  if (ownGame) {
    playedGames?.add(ownGame);
    return;
  }
  if (isFirst || !isWanted()) return;
  for (const start of findGameStarts(before, now, friendsNow())) {
    if (!isRecent(notifiedAt.get(getKey(start)))) void pingIfPlayed(start, userId);
  }
}

const getKey = ({ friend, game }: { readonly friend: PublicUser; readonly game: string }) =>
  `${friend.id}:${game}`;

/** Returns null if loading fails. The next try follows when another friend starts a game. */
const loadPlayedGames = singleFlight(async () => {
  const userId = getUserId();
  if (!playedGames && userId) {
    const played = await api.userActivity(userId).catch(() => null);
    if (played) playedGames = new Set(played.map(({ game }) => game));
  }
  return playedGames;
});

async function pingIfPlayed(start: GameStart, userId: string): Promise<void> {
  const played = await loadPlayedGames();
  const isFree = useGamePing.getState().ping === null;
  if (!played?.has(start.game) || !isFree || !isWanted() || getUserId() !== userId) return;

  notifiedAt.set(getKey(start), Date.now());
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
