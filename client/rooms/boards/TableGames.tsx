/*
 * Connects the table where the user sits to the game's boards, panel, sounds and camera focus. The
 * outer component finds the seat, and the inner one holds the state for that single table. Moves
 * from every kind of board go through one function, and failures of table actions end up in one
 * shared error, shown in the panel or on its own if the panel is hidden. The user can also look
 * back at the room without leaving the seat, which leaves only a label for the table.
 */
import { CornerUpLeft, PanelRight } from 'lucide-react';
import { type Ref, useEffect, useEffectEvent, useState } from 'react';
import type { People } from '#chat/people.ts';
import { type ActionTarget, useAction } from '#core/actions/useAction.ts';
import { useMediaQuery } from '#core/page/widths.ts';
import type { RoomTable } from '#rules/rooms/roomTable.ts';
import { gameTitle } from '#rules/tablegames/gameEngines.ts';
import { GlassButton } from '#ui/glass/Glass.tsx';
import type { LoungeScene } from '../scene/loungeScene.ts';
import type { LoungeSession } from '../session/loungeSession.ts';
import { FlatBoard } from './flat/FlatBoard.tsx';
import { OkeyTable } from './okey/OkeyTable.tsx';
import { PlayerRows, TurnTimer } from './panel/PlayerRows.tsx';
import styles from './panel/panel.module.css';
import { TableLabel } from './panel/TableLabel.tsx';
import { TableError, TablePanel } from './panel/TablePanel.tsx';
import { TableStatus } from './panel/TableStatus.tsx';
import { getPlayers } from './table/players.ts';
import { useBoardOnTable } from './table/useBoardOnTable.ts';
import { type SeatedTable, useSeatedTable } from './table/useSeatedTable.ts';
import { useTableFocus } from './table/useTableFocus.ts';
import { useTableSounds } from './table/useTableSounds.ts';
import { useTurns } from './table/useTurns.ts';

type TableGamesProps = {
  readonly session: LoungeSession;
  /** A new object whenever the room is rebuilt. Anything added to the previous one is lost. */
  readonly scene: LoungeScene;
  /**
   * Used to describe the players and passed on to the table's status.
   */
  readonly usersById: People;
  /** The index of a table is its ID. */
  readonly tables: readonly RoomTable[];
  /** Set to a function that puts back a selected piece or tile. It returns false if nothing was selected. */
  readonly putBack: Ref<() => boolean>;
};

/** Shows the game at the table where the user sits. Renders nothing if the user isn't at a game table. */
export default function TableGames({ tables, ...props }: TableGamesProps) {
  // Empty while the user isn't at a game table, which also unmounts everything below.
  const seated = useSeatedTable(props.session, tables);
  // The key resets this component's state when the user moves to another table.
  return seated && <TableAtSeat key={seated.tableId} {...props} seated={seated} />;
}

/**
 * The list of tables is replaced by the one seat found in it, so the inner component never has to
 * handle a user without a seat.
 */
type TableAtSeatProps = Omit<TableGamesProps, 'tables'> & { readonly seated: SeatedTable };

/** The user's choice to show or hide the panel, and the stage of the game at that time. */
type PanelChoice = { readonly isShown: boolean; readonly stage: string };

/**
 * All hooks must stay above the early return for the room view, because React needs the same hooks
 * in the same order on each render.
 */
function TableAtSeat({ session, scene, usersById, seated, putBack }: TableAtSeatProps) {
  // `replica` is this client's copy of the table. It can be missing, so everything read from it
  // below needs a fallback.
  const { tableId, place, replica, view, secondsLeft } = seated;
  // True while the user looks at the room from the seat. The hooks for turns, board and sounds
  // keep running then.
  const [isInRoom, setInRoom] = useState(false);
  // Null until the user presses a panel button, so the default for the window's width applies.
  const [panelChoice, choosePanel] = useState<PanelChoice | null>(null);
  const isNarrow = useMediaQuery();
  const { error, setOutcome, run } = useAction();
  // Gives all actions of this table the same error text and the same `error` state. `changed`
  // names what the action is about.
  const act = (changed: ActionTarget, action: () => Promise<void>) =>
    run({ errorText: 'Table action failed.', changed }, action);
  useTableFocus({ scene, seated, isActive: !isInRoom });
  // Must come before the board on the table, which receives `play` as its move handler. The flat
  // board and the okey table get the same function.
  const play = useTurns({ session, seated, act });
  const board = useBoardOnTable({ scene, seated, onMove: play });
  useTableSounds(scene, seated);

  // Used for the first load and for the retry button.
  const load = () =>
    act('load', async () => {
      await session.resyncTables();
      // Resyncing can finish without bringing this table, so success is judged by whether the
      // session now has it.
      if (session.tables.has(tableId)) return;
      throw new Error('Table games could not load. Check the room connection and try again.');
    });
  // `load` is a new function on each render. The effect event lets the effect call the latest one
  // without running again for it.
  const loadMissing = useEffectEvent(load);
  const clearLoadError = useEffectEvent(() => setOutcome(null));
  const isMissing = !replica;
  // Loads when the table is missing, both at first and if it disappears later. Once it arrives,
  // the cleanup removes a load error that no longer applies.
  useEffect(() => {
    if (!isMissing) return;
    void loadMissing();
    return () => clearLoadError();
  }, [isMissing]);

  // IDs start at 0, so table 0 is shown as "Table 1".
  const title = `Table ${tableId + 1}`;
  const table = replica?.table;
  // An idle table shows no game title, even if a game is set.
  const game = table?.game && table.status !== 'idle' ? gameTitle(table.game) : null;
  if (isInRoom) {
    // Also forgets the panel choice, so the table opens again with the default panel.
    const goBack = () => {
      setInRoom(false);
      choosePanel(null);
    };
    return <TableLabel scene={scene} place={place} title={title} game={game} onBack={goBack} />;
  }

  const status = table?.status;
  // In a narrow window, the panel covers the game, so it closes when the game starts.
  const stage = `${table?.seed} ${status}`;
  // In a wide window a choice lasts, but in a narrow one only for the stage in which it was made.
  // If the panel was opened before the start, the change to `playing` alters the stage, the choice
  // lapses, and the next line hides the panel.
  const isChosen = panelChoice && (!isNarrow || panelChoice.stage === stage);
  const hasPanel = isChosen ? panelChoice.isShown : !(isNarrow && status === 'playing');
  // Stores the current stage with the choice, so that a narrow window can tell when it is out of
  // date.
  const showPanel = (isShown: boolean) => choosePanel({ isShown, stage });
  const players = replica ? getPlayers(replica, usersById) : [];
  // Needs `??` rather than `||`, because 0 is a valid player index.
  const player = replica?.myPlayerIndex ?? null;
  const isMyTurn = replica?.myTurn === true;
  // The okey table is keyed by the game's seed, so a new seed resets its state. Its turn timer is
  // shown only while the panel is hidden.
  return (
    <>
      <div className={styles.pills} data-table-view={isMyTurn ? 'turn' : ''}>
        <GlassButton data-back onClick={() => setInRoom(true)}>
          <CornerUpLeft className="icon-small" />
          Back to room
        </GlassButton>
        <GlassButton aria-pressed={hasPanel} onClick={() => showPanel(!hasPanel)}>
          <PanelRight className="icon-small" />
          Table panel
        </GlassButton>
      </div>
      {board && replica && view && (
        <FlatBoard
          board={board}
          view={view}
          player={player}
          isMyTurn={isMyTurn}
          putBack={putBack}
          onMove={play}
        >
          {only => <PlayerRows replica={replica} players={players} secondsLeft={secondsLeft} only={only} />}
        </FlatBoard>
      )}
      {(view?.game === 'okey' || view?.game === 'okey101') && (
        <OkeyTable
          key={table?.seed}
          view={view}
          player={player}
          isMyTurn={isMyTurn}
          players={players}
          result={replica?.result ?? null}
          hasPanel={hasPanel}
          putBack={putBack}
          clock={
            !hasPanel &&
            table &&
            replica?.turn != null && <TurnTimer secondsLeft={secondsLeft} moveSeconds={table.moveSeconds} />
          }
          onMove={play}
        />
      )}
      {hasPanel ? (
        <TablePanel title={title} game={game} status={status} error={error} onHide={() => showPanel(false)}>
          <TableStatus
            seated={seated}
            players={players}
            people={usersById}
            hasFailed={error !== ''}
            onRetry={load}
            onSetup={({ game: chosen, speed, ranked }) =>
              act('setup', () => session.setupTable(tableId, chosen, speed, ranked))
            }
            onLeave={() => scene.sitOrStand()}
            onClose={() => act('close', () => session.closeTable(tableId))}
            onResign={() => act('resign', () => session.resign(tableId))}
          />
        </TablePanel>
      ) : (
        error && <TableError text={error} />
      )}
    </>
  );
}
