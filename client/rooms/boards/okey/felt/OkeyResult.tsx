/*
 * Renders the panel for a finished game of either Okey variant, announced to screen readers
 * through the status role. The kind of the result picks the text: a winner, a draw, an abandoned
 * game or a ranked list. The view is read only for penalties, which appear in the ranking.
 */
import type { GameResult } from '#contract/places/tableGames.ts';
import { PlayerChip } from '../../panel/PlayerChip.tsx';
import { tableResultTitle } from '../../panel/tableResultTitle.ts';
import type { PlayerInfo } from '../../table/players.ts';
import type { OkeyInPlay } from '../okeyMoves.ts';
import styles from './result.module.css';

type OkeyResultProps = {
  readonly view: OkeyInPlay;
  readonly players: readonly PlayerInfo[];
  readonly result: GameResult;
};

export function OkeyResult({ view, players, result }: OkeyResultProps) {
  // Seats count from 0, so seat 2 without player info is shown as "Seat 3".
  const getName = (player: number) => players[player]?.name ?? `Seat ${player + 1}`;
  // Null leaves the penalty out of the ranking; in 101, a player without an entry shows 0.
  const penalties = view.game === 'okey101' ? view.state.penalties : null;
  // Undefined if nobody is known for the seat: the chip is left out, but the sentence still names
  // the seat.
  const winner = result.kind === 'win' ? players[result.winner] : undefined;
  return (
    <div className={styles.result} role="status">
      {winner && <PlayerChip player={winner} size={56} />}
      <b className="heading">Game over</b>
      {result.kind === 'win' && (
        <p>
          {getName(result.winner)} wins ({result.reason})
        </p>
      )}
      {result.kind === 'draw' && <p>Draw ({result.reason})</p>}
      {result.kind === 'abandoned' && <p>{tableResultTitle(result, getName)?.title}</p>}
      {result.kind === 'ranking' && (
        <ol>
          {result.order.map(player => (
            <li key={player}>
              {getName(player)}
              {penalties && ` - ${penalties[player] ?? 0} penalty`}
            </li>
          ))}
        </ol>
      )}
    </div>
  );
}
