import { useEffect, useState } from 'react';
import type { SteamGameCard } from '#contract/library/games.ts';
import { gameApi } from '#core/games/gameApi.ts';
import type { GameSearch, SearchPlan } from './gameSearch.ts';

type Answer = {
  readonly key: string;
  /** Null: the search has failed. */
  readonly games: readonly SteamGameCard[] | null;
};

const ask = ({ kind, query }: SearchPlan, { region, genre, price, sort }: GameSearch) =>
  kind === 'browse'
    ? gameApi.gameBrowse(query, region, genre, price, sort)
    : gameApi.gameSearch(query, region);

/** What the store finds: undefined until it has answered this very search, null when it has failed. */
export function useGameSearch(
  search: GameSearch,
  plan: SearchPlan | null,
): readonly SteamGameCard[] | null | undefined {
  const [answer, setAnswer] = useState<Answer>();
  const key = plan && JSON.stringify([plan, search.region, search.genre, search.price, search.sort]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the key stands for the search and its plan
  useEffect(() => {
    if (!key || !plan) return;
    let isWanted = true;
    const timer = setTimeout(async () => {
      const games = await ask(plan, search).catch(() => null);
      if (isWanted) setAnswer({ key, games });
    }, plan.waitMs);
    return () => {
      isWanted = false;
      clearTimeout(timer);
    };
  }, [key]);
  return answer && answer.key === key ? answer.games : undefined;
}
