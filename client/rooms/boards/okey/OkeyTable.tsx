/*
 * Runs the user's side of a tile game: it keeps the selection, decides what the user may do now,
 * and checks moves before they leave. The felt, the staging area, the rack and the buttons report
 * presses and drops here, and their moves go through send, which either passes them to onMove or
 * shows why they are refused. The arrangement of the rack and the staged tiles lives in
 * useOkeyHand, so the selection is compared with that rack on each render. Spectators get the felt
 * and a status line without a rack.
 */
import { WandSparkles } from 'lucide-react';
import { type ReactNode, type Ref, useImperativeHandle, useMemo, useState } from 'react';
import type { GameMove, GameResult, PlayerIndex } from '#contract/places/tableGames.ts';
import { useTemporary } from '#core/time/useTemporary.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Glass } from '#ui/glass/Glass.tsx';
import { joinClasses } from '#ui/joinClasses.ts';
import type { PlayerInfo } from '../table/players.ts';
import { OkeyFelt } from './felt/OkeyFelt.tsx';
import styles from './okey.module.css';
import { finishingTiles, layOnMeldMove, type OkeyInPlay, okeyMoveError } from './okeyMoves.ts';
import { OkeyRack } from './rack/OkeyRack.tsx';
import { OkeyStaging } from './rack/OkeyStaging.tsx';
import { useOkeyHand } from './rack/useOkeyHand.ts';
import { okeyTileName } from './tiles/OkeyTile.tsx';
import { getTileDropProps } from './tiles/tileDrag.ts';

/**
 * How long the reason for a refused move is shown, in milliseconds.
 */
const NOTICE_MS = 3_500;

type OkeyTableProps = {
  /** The game without the tiles that are hidden from this user. */
  readonly view: OkeyInPlay;
  /**
   * Null for a spectator, who can't act and has no rack.
   */
  readonly player: PlayerIndex | null;
  readonly isMyTurn: boolean;
  readonly players: readonly PlayerInfo[];
  readonly result: GameResult | null;
  /** True if the table panel is open beside the game. */
  readonly hasPanel: boolean;
  /** Remaining time of the turn. Empty while the table panel is open, because the panel shows the time. */
  readonly clock: ReactNode;
  /**
   * Receives a function that clears the selection and returns true if there was something to
   * clear.
   */
  readonly putBack: Ref<() => boolean>;
  onMove(move: GameMove): void;
};

/** Shows a game with tiles: the felt with all players around it, and the user's rack in front. */
export function OkeyTable(props: OkeyTableProps) {
  const { view, player, isMyTurn, players, result, hasPanel, clock, putBack, onMove } = props;
  const { game, state } = view;
  const hand = useOkeyHand(view, player);
  // Can still contain tiles that have since left the rack. Read held or single instead to find out
  // what is selected now.
  const [selected, setSelected] = useState<readonly number[]>([]);
  const [notice, showNotice] = useTemporary<string>(NOTICE_MS);

  const isOver = result !== null;
  // Splits into two exclusive cases below: in the draw phase the user must draw, and in any other
  // phase the user can play tiles. Both are false for spectators, out of turn and after the end.
  const canAct = isMyTurn && player !== null && !isOver;
  const mustDraw = canAct && state.phase === 'draw';
  const canPlay = canAct && state.phase !== 'draw';
  // With 5 and 9 selected and 9 no longer in the rack, held is [5] and single becomes 5, without
  // an effect that tidies the state.
  const held = selected.filter(tile => hand.rack.includes(tile));
  const single = held.length === 1 ? held[0] : undefined;
  // Has no dependency list, so the function is replaced after each render and its answer is based
  // on the current held tiles.
  useImperativeHandle(putBack, () => () => {
    setSelected([]);
    return held.length > 0;
  });

  // Returns whether the move was sent. A refused move keeps the selection, so the user can correct
  // it, and a sent one clears it.
  function send(move: GameMove): boolean {
    const refusal = okeyMoveError(view, player, move);
    if (refusal !== null) {
      showNotice(refusal);
      return false;
    }
    setSelected([]);
    onMove(move);
    return true;
  }
  const discard = (tile: number) => send({ type: 'discard', tile });
  // Asks the same check that send uses, so the button isn't enabled for a discard that send would
  // refuse in this state.
  const canDiscard =
    single !== undefined &&
    canPlay &&
    okeyMoveError(view, player, { type: 'discard', tile: single }) === null;

  // By keyboard, the first press selects a tile and a second press on it discards it, if that is
  // allowed. By pointer, the second press deselects it. In okey101 further tiles join the
  // selection, in okey a new tile replaces the old one.
  function press(tile: number, isByKey: boolean) {
    if (isByKey && tile === single && canDiscard) discard(tile);
    else if (selected.includes(tile)) setSelected(selected.filter(other => other !== tile));
    else setSelected(game === 'okey101' ? [...held, tile] : [tile]);
  }

  // Handles both a drop on a meld and a press on a meld tile while one rack tile is selected. The
  // target is the meld tile that was hit, and it is undefined if the drop hit none.
  function layOnMeld(meld: number, tile: number, target?: number) {
    if (!canPlay || player === null || view.game !== 'okey101') return;
    const move = layOnMeldMove(view.state, { seat: player, meld, tile }, target);
    if (move) send(move);
    else {
      // No move was found, so this one is built only to ask for the reason and is never sent. If
      // the check has no objection to it, the general text is shown.
      const add = { type: 'addToMeld', meld, tile, position: 'end' } as const;
      showNotice(okeyMoveError(view, player, add) ?? 'Tile does not fit that meld');
    }
  }

  // The order matters: a finished game hides the other texts, and spectators are told so before
  // the turn is considered.
  const status = () => {
    if (isOver) return '';
    if (player === null) return 'Spectating';
    if (!canAct) return 'Waiting for your turn';
    return mustDraw ? 'Draw from the pile or the previous discard' : 'Select a tile to discard';
  };
  return (
    <section className={styles.okey} data-game={game} data-beside={hasPanel || undefined}>
      <div className={joinClasses(styles.parts, game === 'okey101' && styles.withMelds)}>
        <OkeyFelt
          view={view}
          player={player}
          players={players}
          result={result}
          mustDraw={mustDraw}
          canPlay={canPlay}
          onDraw={from => send({ type: 'draw', from })}
          onDiscard={discard}
          onMeld={layOnMeld}
          single={single}
        />
        {player === null ? (
          <p className={styles.spectating}>
            {clock}
            <span role="status">{status()}</span>
          </p>
        ) : (
          <>
            {view.game === 'okey101' && !isOver && (
              <OkeyStaging
                state={view.state}
                player={player}
                staged={hand.staged}
                canPlay={canPlay}
                canStage={held.length > 0}
                onStage={() => {
                  // Stages held rather than selected, so that tiles that have left the rack aren't
                  // staged again.
                  hand.stage(held);
                  setSelected([]);
                }}
                onUnstage={hand.unstage}
                onOpen={send}
              />
            )}
            <OkeyRack
              rack={hand.rack}
              okey={state.joker}
              selected={held}
              single={single}
              onPress={press}
              onPlace={(tile, slot) => {
                // Moving the one selected tile deselects it. With several tiles selected, single
                // is undefined and the selection stays.
                hand.place(tile, slot);
                if (tile === single) setSelected([]);
              }}
            />
            <div className={styles.actions}>
              <Button onClick={hand.arrange}>
                <WandSparkles className="icon-small" />
                Auto-arrange
              </Button>
              <p>
                {clock}
                <span role="status">{status()}</span>
              </p>
              <Button disabled={!canDiscard} onClick={() => single !== undefined && discard(single)}>
                Discard
              </Button>
              {view.game === 'okey' && (
                <FinishButton
                  view={view}
                  player={player}
                  single={single}
                  onFinish={tile => send({ type: 'finish', tile })}
                />
              )}
            </div>
          </>
        )}
      </div>
      {notice && (
        <Glass className={styles.notice} role="status">
          {notice}
        </Glass>
      )}
    </section>
  );
}

type FinishButtonProps = {
  /**
   * Narrowed to plain okey, because the finish move is offered in that game only.
   */
  readonly view: Extract<OkeyInPlay, { game: 'okey' }>;
  readonly player: PlayerIndex;
  readonly single: number | undefined;
  onFinish(tile: number): void;
};

/** Ends a game of Okey with the selected tile, or with a tile that is dropped here. */
function FinishButton({ view: { state }, player, single, onFinish }: FinishButtonProps) {
  // Kept until the state or the player changes, so selecting tiles doesn't repeat the search. A
  // finished game has no finishing tiles.
  const finishing = useMemo(() => (state.result ? [] : finishingTiles(state, player)), [state, player]);
  const isReady = single !== undefined && finishing.includes(single);
  // Decides whether tiles can be dropped here, and is named on the button as a hint until a
  // finishing tile is selected. A dropped tile need not be a finishing one, because onFinish leads
  // to the check in send.
  const [first] = finishing;
  return (
    <span {...(first !== undefined && getTileDropProps(onFinish))}>
      <Button
        kind={isReady ? 'primary' : undefined}
        disabled={!isReady}
        onClick={() => single !== undefined && onFinish(single)}
      >
        {first === undefined || isReady ? 'Finish' : `Finish (discard ${okeyTileName(first)})`}
      </Button>
    </span>
  );
}
