/*
 * Lists the players, marks the one whose index equals the replica's turn, and puts the countdown
 * ring in that row. A player's position in `players` is also their PlayerIndex, used to find the
 * seat and to compare with `turn` and `only`, so the array must stay in player order.
 */
import type { PlayerIndex } from '#contract/places/tableGames.ts';
import type { TableReplica } from '#rules/tablegames/tableReplica.ts';
import { joinClasses } from '#ui/joinClasses.ts';
import type { PlayerInfo } from '../table/players.ts';
import { PlayerChip } from './PlayerChip.tsx';
import styles from './players.module.css';

/** During this many seconds at the end of a turn, the remaining time is highlighted. */
const LAST_SECONDS = 10;

type PlayerRowsProps = {
  readonly replica: TableReplica;
  readonly players: readonly PlayerInfo[];
  readonly secondsLeft: number;
  /** If set, only this player is listed. */
  readonly only?: PlayerIndex;
};

export const PlayerRows = ({ replica: { table, turn }, players, secondsLeft, only }: PlayerRowsProps) => (
  <ul className={styles.players}>
    {players.map((player, index) => {
      // Skipping inside the map, instead of filtering first, keeps `index` equal to the real
      // player index.
      if (only !== undefined && only !== index) return null;
      const isOnTurn = index === turn;
      return (
        <li
          key={table.playerSeats[index]}
          className={joinClasses(isOnTurn && styles.turn)}
          aria-current={isOnTurn || undefined}
        >
          <PlayerChip player={player} size={36}>
            {players.length === 2 && <i className={styles.stone} data-player={index} />}
          </PlayerChip>
          <b className="truncate">{player.isUser ? `${player.name} (you)` : player.name}</b>
          {isOnTurn && <TurnTimer secondsLeft={secondsLeft} moveSeconds={table.moveSeconds} />}
        </li>
      );
    })}
  </ul>
);

type TurnTimerProps = { readonly secondsLeft: number; readonly moveSeconds: number };

/**
 * The ring's angle is the share of the move time that is left, capped at a full circle: 15 of 30
 * seconds gives 180deg, 40 of 30 still 360deg.
 */
export function TurnTimer({ secondsLeft, moveSeconds }: TurnTimerProps) {
  return (
    <span
      className={styles.ring}
      role="timer"
      aria-label={`${secondsLeft} seconds left`}
      data-low={secondsLeft <= LAST_SECONDS || undefined}
      style={{ '--left': `${Math.min(1, secondsLeft / moveSeconds) * 360}deg` }}
    >
      <b>{secondsLeft}</b>
    </span>
  );
}
