import { Flag } from 'lucide-react';
import { useEffect, useRef, useState } from 'react';
import type { TableReplica } from '#rules/tablegames/tableReplica.ts';
import { classes } from '#ui/classes.ts';
import { Button } from '#ui/controls/Button.tsx';
import type { ShownPlayer } from '../table/players.ts';
import { PlayerChip } from './PlayerChip.tsx';
import panel from './panel.module.css';
import styles from './players.module.css';

/** From here on a turn ends soon. */
const LAST_SECONDS = 10;

type TableHudProps = {
  readonly replica: TableReplica;
  readonly players: readonly ShownPlayer[];
  /** Of the turn. */
  readonly secondsLeft: number;
  onResign(): void;
};

/** Who plays, whose turn it is and for how long, and in chess what was played. */
export function TableHud({ replica, players, secondsLeft, onResign }: TableHudProps) {
  const { table, turn, view, myPlayerIndex } = replica;
  return (
    <>
      <ul className={styles.players}>
        {players.map((player, index) => {
          const isOnTurn = index === turn;
          return (
            <li
              key={table.playerSeats[index]}
              className={classes(isOnTurn && styles.turn)}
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
      {view?.game === 'chess' && view.state.history.length > 0 && <MoveList moves={view.state.history} />}
      {myPlayerIndex !== null && <Resign onResign={onResign} />}
    </>
  );
}

function TurnTimer({ secondsLeft, moveSeconds }: { secondsLeft: number; moveSeconds: number }) {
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

/** Every half-move so far. The last one is in view. */
function MoveList({ moves }: { moves: readonly string[] }) {
  const list = useRef<HTMLOListElement>(null);
  const count = moves.length;
  useEffect(() => {
    if (count > 0 && list.current) list.current.scrollTop = list.current.scrollHeight;
  }, [count]);
  return (
    // biome-ignore lint/a11y/noNoninteractiveTabindex: what scrolls must be reached by keyboard
    <ol ref={list} className={styles.moves} aria-label="Moves" tabIndex={0}>
      {moves.map((move, at) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: moves are only ever added at the end
        <li key={at} aria-current={at === count - 1 || undefined}>
          {move}
        </li>
      ))}
    </ol>
  );
}

function Resign({ onResign }: Pick<TableHudProps, 'onResign'>) {
  const [isAsking, setAsking] = useState(false);
  if (!isAsking) {
    return (
      <Button kind="quiet" onClick={() => setAsking(true)}>
        <Flag className="icon-small" />
        Resign
      </Button>
    );
  }
  return (
    <div className={panel.actions}>
      <Button
        kind="danger"
        onClick={() => {
          setAsking(false);
          onResign();
        }}
      >
        Confirm resign
      </Button>
      <Button kind="quiet" autoFocus onClick={() => setAsking(false)}>
        Cancel
      </Button>
    </div>
  );
}
