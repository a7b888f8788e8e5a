import { useEffect, useState } from 'react';
import type { GameDetails } from '#contract/library/games.ts';
import type { GameActivityRecord, PlayedGame } from '#contract/people/activity.ts';
import { gameApi } from '#core/games/gameApi.ts';
import { resolveGameArt, steamAppIdFor } from '#core/games/gameArt.ts';
import { steamRegion } from '#core/games/steamStore.ts';
import { api } from '#core/requests/api.ts';
import { useServers } from '#core/servers/servers.ts';
import { useAuth } from '#core/session/auth.ts';

/** Further servers are not asked who has played. */
const ASKED_SERVERS = 10;

/** What the store says; null when it knows nothing or does not answer. */
function useStoreDetails(game: string) {
  const [appId, setAppId] = useState(() => steamAppIdFor(game));
  const [details, setDetails] = useState<GameDetails | null>();
  useEffect(() => {
    let isShown = true;
    const load = async () => {
      await resolveGameArt(game);
      const found = steamAppIdFor(game);
      if (isShown) setAppId(found);
      const answer = found ? await gameApi.gameDetails(found, steamRegion()).catch(() => null) : null;
      if (isShown) setDetails(answer);
    };
    void load();
    return () => {
      isShown = false;
    };
  }, [game]);
  return { appId, details };
}

/** What this user has played of it, and what others have, as far as they share it. */
function useGameActivity(game: string) {
  const userId = useAuth(state => state.user?.id);
  const serverIds = useServers(({ servers }) =>
    servers
      .slice(0, ASKED_SERVERS)
      .map(({ id }) => id)
      .join(),
  );
  const [own, setOwn] = useState<PlayedGame>();
  const [records, setRecords] = useState<readonly GameActivityRecord[]>([]);
  useEffect(() => {
    let isShown = true;
    const isThis = (played: PlayedGame) => played.game === game;
    if (userId) {
      // Without an answer there is no play time to show.
      void api.userActivity(userId).then(
        played => isShown && setOwn(played.find(isThis)),
        () => undefined,
      );
    }
    const ofServer = (id: string) => api.serverActivity(id).catch(() => []);
    void Promise.all(serverIds.split(',').filter(Boolean).map(ofServer)).then(
      lists => isShown && setRecords(lists.flat().filter(isThis)),
    );
    return () => {
      isShown = false;
    };
  }, [game, userId, serverIds]);
  return { own, records };
}

/** All that is known of a game, given its name. Each part arrives by itself; `details` is undefined until then. */
export const useGameFacts = (game: string) => ({ ...useStoreDetails(game), ...useGameActivity(game) });
