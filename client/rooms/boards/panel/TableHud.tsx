import { Flag } from 'lucide-react';
import { useEffect, useRef, useState } from 'react';
import type { TableReplica } from '#rules/tablegames/tableReplica.ts';
import { Button } from '#ui/controls/Button.tsx';
import type { ShownPlayer } from '../table/players.ts';
import { PlayerRows } from './PlayerRows.tsx';
import panel from './panel.module.css';
import styles from './players.module.css';

type TableHudProps = {
  readonly replica: TableReplica;
  readonly players: readonly ShownPlayer[];
  /** Of the turn. */
  readonly secondsLeft: number;
  onResign(): void;
};

/** Who plays, whose turn it is and for how long, and in chess what was played. */
export function TableHud({ replica, players, secondsLeft, onResign }: TableHudProps) {
  const { view, myPlayerIndex } = replica;
  return (
    <>
      <PlayerRows replica={replica} players={players} secondsLeft={secondsLeft} />
      {view?.game === 'chess' && view.state.history.length > 0 && <MoveList moves={view.state.history} />}
      {myPlayerIndex !== null && <Resign onResign={onResign} />}
    </>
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
