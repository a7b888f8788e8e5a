/*
 * Puts together the panel content of a running game from the replica: the player rows, a move list
 * for chess once a move was made, and a resign button for those who play. The move list and the
 * resign question each keep their own state, so the clock can re-render the HUD without disturbing
 * them.
 */
import { Flag } from 'lucide-react';
import { useEffect, useRef, useState } from 'react';
import type { TableReplica } from '#rules/tablegames/tableReplica.ts';
import { Button } from '#ui/controls/Button.tsx';
import type { PlayerInfo } from '../table/players.ts';
import { PlayerRows } from './PlayerRows.tsx';
import panel from './panel.module.css';
import styles from './players.module.css';

type TableHudProps = {
  readonly replica: TableReplica;
  readonly players: readonly PlayerInfo[];
  readonly secondsLeft: number;
  onResign(): void;
};

/** Shows the players, the remaining time and, in chess, the moves. */
export function TableHud({ replica, players, secondsLeft, onResign }: TableHudProps) {
  // A spectator has a null index and gets no resign button. The check must compare with null,
  // because player 0 is a valid index.
  const { view, myPlayerIndex } = replica;
  return (
    <>
      <PlayerRows replica={replica} players={players} secondsLeft={secondsLeft} />
      {view?.game === 'chess' && view.state.history.length > 0 && <MoveList moves={view.state.history} />}
      {myPlayerIndex !== null && <Resign onResign={onResign} />}
    </>
  );
}

function MoveList({ moves }: { moves: readonly string[] }) {
  const list = useRef<HTMLOListElement>(null);
  const count = moves.length;
  useEffect(() => {
    // The effect runs after the new item is in the DOM, so scrollHeight includes it. It depends on
    // the count alone, so a tick of the clock doesn't pull a reader back down.
    if (count > 0 && list.current) list.current.scrollTop = list.current.scrollHeight;
  }, [count]);
  return (
    // biome-ignore lint/a11y/noNoninteractiveTabindex: lets people scroll by keyboard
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
          // Closes the question first, so the plain Resign button is back even if the game goes on
          // for a while.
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
