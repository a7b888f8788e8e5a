import type { GameResult, PlayerIndex } from '#contract/places/tableGames.ts';

type ResultTitle = {
  readonly title: string;
  readonly detail: string;
  /** The player named in the title. */
  readonly player?: PlayerIndex;
};

/** Returns the player who won. If one of two players left, the other one has won. */
export function getWinner(result: GameResult, playerCount: number): PlayerIndex | undefined {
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

/** Describes how the last game ended, in two lines. Null if there was none. */
export function tableResultTitle(
  result: GameResult | null,
  getName: (player: PlayerIndex) => string,
): ResultTitle | null {
  if (!result) return null;
  const { reason } = result;
  const won = (player: PlayerIndex) => ({ title: `${getName(player)} won`, detail: reason, player });
  switch (result.kind) {
    case 'abandoned': {
      const { loser } = result;
      if (loser === null)
        return { title: reason || 'The table was closed', detail: 'Nobody started the game' };
      return { title: `${getName(loser)} left the game`, detail: reason, player: loser };
    }
    case 'draw':
      return { title: 'Draw', detail: reason };
    case 'ranking':
      return won(result.order[0] ?? 0);
    case 'win':
      return {
        title: `${getName(result.winner)} won by ${reason}`,
        detail: 'Set up the table again for a rematch',
        player: result.winner,
      };
  }
}
