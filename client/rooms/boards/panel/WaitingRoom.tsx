/*
 * Draws the player seats with the game's name on a felt mat between them, a note on where to sit,
 * and buttons to leave or close the table. Who sits where comes from `occupants`, looked up by
 * seat number, so the picture follows people as they sit down and stand up.
 */
import type { People } from '#chat/people.ts';
import type { TableSnapshot } from '#contract/places/tableGames.ts';
import type { RoomTable } from '#rules/rooms/roomTable.ts';
import { gameTitle } from '#rules/tablegames/gameEngines.ts';
import { Button } from '#ui/controls/Button.tsx';
import { getPlayerInfo } from '../table/players.ts';
import { PlayerChip } from './PlayerChip.tsx';
import panel from './panel.module.css';
import { TableGameIcon } from './setup/TableGameIcon.tsx';
import styles from './waiting.module.css';

/** Explains who plays and who watches. The text depends on the type of seats and the number of players. */
const SEAT_NOTES = {
  chairs: {
    2: 'Players sit in two chairs facing each other across the table. The other two chairs are for spectators.',
    4: 'All four chairs are player seats.',
  },
  armchairs: {
    2: 'Players sit in any two armchairs facing each other across the table. The other two armchairs and the stools are for spectators.',
    4: 'All four armchairs are player seats. Stools are for spectators.',
  },
} as const;

type WaitingRoomProps = {
  readonly table: TableSnapshot;
  readonly place: RoomTable;
  readonly occupants: ReadonlyMap<number, string>;
  readonly people: People;
  onLeave(): void;
  onClose(): void;
};

/** Shows the table from above until every player has sat down. */
export function WaitingRoom({ table, place, occupants, people, onLeave, onClose }: WaitingRoomProps) {
  const { game, players, playerSeats } = table;
  // One stool is enough to make it an armchair table. The note is then picked by player count,
  // where anything but 4 gets the text for two players.
  const notes = SEAT_NOTES[place.stools.length > 0 ? 'armchairs' : 'chairs'];
  const seats = playerSeats.map(seat => {
    // No entry in the map means that the seat is open. A user id that `people` doesn't know still
    // counts as taken, and shows as "Player".
    const userId = occupants.get(seat);
    if (userId === undefined) {
      return (
        <span key={seat} className={styles.seat}>
          <i />
          Open seat
        </span>
      );
    }
    const player = getPlayerInfo(people, userId);
    return (
      <span key={seat} className={styles.seat} title={player.name}>
        <PlayerChip player={player} size={44} />
        <span className="truncate">{player.name}</span>
      </span>
    );
  });
  // Needs a key of its own because it is inserted into the array of seats. It goes in at half the
  // seat count, rounded up: index 1 of two seats, so between them, and index 2 of four, so with
  // two on each side.
  const felt = (
    <span key="felt" className={styles.mat}>
      {game && <TableGameIcon game={game} />}
      <b>{gameTitle(game)}</b>
    </span>
  );
  return (
    <>
      <div className={styles.seats} data-players={playerSeats.length}>
        {seats.toSpliced(Math.ceil(playerSeats.length / 2), 0, felt)}
      </div>
      <p className={styles.wait}>The game starts when every seat is taken.</p>
      <p className={styles.note}>{notes[players === 4 ? 4 : 2]}</p>
      <div className={panel.actions}>
        <Button onClick={onLeave}>Leave table</Button>
        <Button kind="quiet" onClick={onClose}>
          Close table
        </Button>
      </div>
    </>
  );
}
