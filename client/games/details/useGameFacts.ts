import type { GameActivityRecord } from '#contract/people/activity.ts';
import { useLoaded } from '#core/asking/useLoaded.ts';
import { gameApi } from '#core/games/gameApi.ts';
import { resolveGameArt, steamAppIdFor } from '#core/games/gameArt.ts';
import { steamRegion } from '#core/games/steamStore.ts';
import { api } from '#core/requests/api.ts';
import { useServers } from '#core/servers/servers.ts';
import { useAuth } from '#core/session/auth.ts';

/** Further servers are not asked who has played. */
const ASKED_SERVERS = 10;

const NONE: readonly GameActivityRecord[] = [];

/** What this user has played in the last 30 days. */
export function useOwnGames() {
  const userId = useAuth(state => state.user?.id ?? null);
  return useLoaded(userId, { load: () => api.userActivity(userId ?? '') });
}

/** All that is known of a game, given its name. Each part arrives by itself, and is undefined until then. */
export function useGameFacts(game: string) {
  const serverIds = useServers(({ servers }) =>
    servers
      .slice(0, ASKED_SERVERS)
      .map(({ id }) => id)
      .join(),
  );
  const { data: appId } = useLoaded(game, {
    known: steamAppIdFor(game) ?? undefined,
    load: () => resolveGameArt(game).then(() => steamAppIdFor(game)),
  });
  const store = useLoaded(appId ? `${appId}` : null, {
    load: () => gameApi.gameDetails(appId ?? 0, steamRegion()),
    explain: () => 'Steam did not answer, so there are no store details right now.',
  });
  const played = useOwnGames();
  const { data: records = NONE } = useLoaded(serverIds, {
    async load() {
      const ofServer = (id: string) => api.serverActivity(id).catch(() => NONE);
      return (await Promise.all(serverIds.split(',').filter(Boolean).map(ofServer))).flat();
    },
  });
  return { appId, store, played, records: records.filter(one => one.game === game) };
}
