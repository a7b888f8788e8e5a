import type { GameResult, PlayerIndex } from '#contract/places/tableGames.ts';

type ResultTitle = {
  readonly title: string;
  readonly detail: string;
  /** Whom the title speaks of. */
  readonly player?: PlayerIndex;
};

/** The player who won. Between two players, that is the one who stays when the other leaves. */
export function winnerOf(result: GameResult, playerCount: number): PlayerIndex | undefined {
  switch (result.kind) {
    case 'win':
      return result.winner;
    case 'ranking':
      return result.order[0];
    case 'abandoned':
      return playerCount === 2 && result.loser !== null ? 1 - result.loser : undefined;
    case 'draw':
      return undefined;
  }
}

/** How the last game ended, in two lines; null when none has. */
export function tableResultTitle(
  result: GameResult | null,
  nameOf: (player: PlayerIndex) => string,
): ResultTitle | null {
  if (!result) return null;
  const { reason } = result;
  const won = (player: PlayerIndex) => ({ title: `${nameOf(player)} won`, detail: reason, player });
  switch (result.kind) {
    case 'abandoned': {
      const { loser } = result;
      if (loser === null)
        return { title: reason || 'The table was closed', detail: 'Nobody started the game' };
      return { title: `${nameOf(loser)} left the game`, detail: reason, player: loser };
    }
    case 'draw':
      return { title: 'Draw', detail: reason };
    case 'ranking':
      return won(result.order[0] ?? 0);
    case 'win':
      return {
        title: `${nameOf(result.winner)} won by ${reason}`,
        detail: 'Set up the table again for a rematch',
        player: result.winner,
      };
  }
}
