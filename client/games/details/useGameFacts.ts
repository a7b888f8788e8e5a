/*
 * Gathers the facts about one game from loads that depend on each other only in part. The name is
 * resolved to a Steam app ID, and that ID is the key for the store details. Play records come
 * separately from the user's servers and are filtered by game at the end.
 */
import type { GameActivityRecord } from '#contract/people/activity.ts';
import { gameApi } from '#core/games/gameApi.ts';
import { resolveGameArt, steamAppIdFor } from '#core/games/gameArt.ts';
import { steamRegion } from '#core/games/steamStore.ts';
import { useLoaded } from '#core/loading/useLoaded.ts';
import { api } from '#core/requests/api.ts';
import { useServers } from '#core/servers/servers.ts';
import { useAuth } from '#core/session/auth.ts';

/** Maximum number of servers whose members' play times are loaded. */
const MAX_SERVERS = 10;

const NONE: readonly GameActivityRecord[] = [];

/** Returns what the user has played in the last 30 days. */
export function usePlayedGames() {
  const userId = useAuth(state => state.user?.id ?? null);
  return useLoaded(userId, { load: () => api.userActivity(userId ?? '') });
}

const getErrorText = () => 'Steam did not answer, so there are no store details right now.';

/** Loads everything known about the game with this name. Each part is undefined until it has loaded. */
export function useGameFacts(game: string) {
  // Joined into a string because strings compare by value, while a new array would differ each
  // time the selector runs.
  const serverIds = useServers(({ servers }) =>
    servers
      .slice(0, MAX_SERVERS)
      .map(({ id }) => id)
      .join(),
  );
  const lookup = useLoaded(game, {
    cached: steamAppIdFor(game) ?? undefined,
    async load() {
      const wasAnswered = await resolveGameArt(game);
      const found = steamAppIdFor(game);
      // No ID after an answer is a valid result. Without an answer it is an error, so that the
      // user can retry.
      if (!found && !wasAnswered) throw new Error('Nobody knows whether the game is sold.');
      return found;
    },
    getErrorText,
  });
  const appId = lookup.data;
  const details = useLoaded(appId ? `${appId}` : null, {
    load: () => gameApi.gameDetails(appId ?? 0, steamRegion()),
    getErrorText,
  });
  const played = usePlayedGames();
  const { data: records = NONE } = useLoaded(serverIds, {
    async load() {
      // A server that fails counts as having no records, so the others still show.
      const ofServer = (id: string) => api.serverActivity(id).catch(() => NONE);
      return (await Promise.all(serverIds.split(',').filter(Boolean).map(ofServer))).flat();
    },
  });
  // Without an app ID there are no details to load, so the error and the retry come from the
  // lookup.
  const store = { ...details, ...(!appId && { error: lookup.error, reload: lookup.reload }) };
  return { appId, store, played, records: records.filter(one => one.game === game) };
}
