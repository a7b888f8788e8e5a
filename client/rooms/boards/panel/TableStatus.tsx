/*
 * Chooses the content of the table panel from the seated table's replica. Without a replica it
 * offers a retry; with one, the table's status decides between the setup form, the waiting room
 * and the running game. It keeps no state and hands the callbacks on to whichever part is shown.
 */
import type { People } from '#chat/people.ts';
import { Button } from '#ui/controls/Button.tsx';
import type { PlayerInfo } from '../table/players.ts';
import type { SeatedTable } from '../table/useSeatedTable.ts';
import styles from './panel.module.css';
import { type TableChoice, TableSetup } from './setup/TableSetup.tsx';
import { TableHud } from './TableHud.tsx';
import { WaitingRoom } from './WaitingRoom.tsx';

type TableStatusProps = {
  readonly seated: SeatedTable;
  readonly players: readonly PlayerInfo[];
  readonly people: People;
  /** True if the table couldn't be loaded. */
  readonly hasFailed: boolean;
  onRetry(): void;
  onSetup(choice: TableChoice): void;
  onLeave(): void;
  onClose(): void;
  onResign(): void;
};

/** Shows the game selection, the waiting room or the running game, depending on the state of the table. */
export function TableStatus(props: TableStatusProps) {
  const { seated, players, people, hasFailed, onRetry, onSetup, onLeave, onClose, onResign } = props;
  const { place, replica, secondsLeft, occupants } = seated;
  // Everything below reads the replica, so this case has to return first. The retry button is
  // there during loading too; after a failure the loading text goes and the button becomes the
  // primary one.
  if (!replica) {
    return (
      <>
        {!hasFailed && <Busy text="Loading table games..." />}
        <Button kind={hasFailed ? 'primary' : undefined} block onClick={onRetry}>
          Retry loading games
        </Button>
      </>
    );
  }
  // While the replica is desynced, the notice is added below the normal content instead of
  // replacing it, so the controls stay mounted and keep their state.
  const { table, desynced } = replica;
  return (
    <>
      {(table.status === 'idle' || table.status === 'finished') && (
        <TableSetup replica={replica} players={players} onSetup={onSetup} />
      )}
      {table.status === 'waiting' && (
        <WaitingRoom
          table={table}
          place={place}
          occupants={occupants}
          people={people}
          onLeave={onLeave}
          onClose={onClose}
        />
      )}
      {table.status === 'playing' && (
        <TableHud replica={replica} players={players} secondsLeft={secondsLeft} onResign={onResign} />
      )}
      {desynced && <Busy text="Resyncing the game…" />}
    </>
  );
}

const Busy = ({ text }: { text: string }) => (
  <p className={styles.busy} role="status">
    {text}
  </p>
);
