/*
 * Turns the state of a game into labelled buttons and hands their picks to the 3D board, which
 * holds the selection. A press goes from PickButtons through pick to board.choose, and a move that
 * comes back goes on to onMove. The marks come back through the store subscription and redraw the
 * buttons. While a promotion is pending, a second group of buttons offers the pieces.
 */
import {
  type ReactNode,
  type Ref,
  useEffect,
  useImperativeHandle,
  useRef,
  useSyncExternalStore,
} from 'react';
import type { GameMove, PlayerIndex } from '#contract/places/tableGames.ts';
import { gameTitle } from '#rules/tablegames/gameEngines.ts';
import type { GameInPlay } from '#rules/tablegames/gameInPlay.ts';
import type { BoardView } from '../board/boardView.ts';
import type { BoardPick } from '../board/play.ts';
import { FlatDice } from './FlatDice.tsx';
import styles from './flatBoard.module.css';
import { type PickButton, PickButtons } from './PickButtons.tsx';
import { getPointButtons } from './pointButtons.tsx';
import points from './points.module.css';
import { getChessButtons, getDraughtsButtons, getPromotionButtons } from './squareButtons.tsx';
import squares from './squares.module.css';

/**
 * What a pick means depends on the game: a chess square, a draughts cell, or in backgammon a point
 * number, 'bar' or 'off'. The tile games get no buttons.
 */
function getButtons(view: GameInPlay, player: PlayerIndex | null): readonly PickButton[] {
  switch (view.game) {
    case 'chess':
      return getChessButtons(view.state, player);
    case 'draughts':
    case 'turkish-draughts':
      return getDraughtsButtons(view.state, player);
    case 'backgammon':
      return getPointButtons(view.state, player);
    case 'okey':
    case 'okey101':
      return [];
  }
}

type FlatBoardProps = {
  /** The 3D board on the table. The flat board uses its selection. */
  readonly board: BoardView;
  readonly view: GameInPlay;
  readonly player: PlayerIndex | null;
  readonly isMyTurn: boolean;
  readonly putBack: Ref<() => boolean>;
  onMove(move: GameMove): void;
  /**
   * Called once for the seat above the board and once for the seat below. A spectator sees player
   * 0 below.
   */
  readonly children: (player: PlayerIndex) => ReactNode;
};

/**
 * Shows the board as buttons, for the keyboard and for screen readers. In a narrow window, where the 3D board is too small
 * to play on, the buttons are visible.
 */
export function FlatBoard({ board, view, player, isMyTurn, putBack, onMove, children }: FlatBoardProps) {
  // React compares snapshots by identity, so board.marks has to return the same object until the
  // marks change.
  const marks = useSyncExternalStore(board.onMarks, board.marks);
  const frame = useRef<HTMLDivElement>(null);
  const choice = useRef<HTMLDivElement>(null);
  // The promotion buttons use piece letters as picks, so a mark on the queen's letter shows that a
  // pawn waits for its new piece.
  const isChoosing = marks.has('q');
  useImperativeHandle(putBack, () => board.clearSelection, [board]);

  // Moves the keyboard focus from the board to the pieces that a pawn can be promoted to.
  useEffect(() => {
    // The focus moves only if it is already inside this board. Otherwise a promotion chosen on the
    // 3D board would pull it away from elsewhere.
    if (isChoosing && frame.current?.contains(document.activeElement))
      choice.current?.querySelector('button')?.focus();
  }, [isChoosing]);

  // Out of turn, board.choose isn't called, so a press changes nothing. A null result means that
  // there is no move to send yet.
  function pick(chosen: BoardPick) {
    const move = isMyTurn ? board.choose(chosen) : null;
    if (move) onMove(move);
  }
  const common = { marks, onPick: pick, onPoint: board.point };
  return (
    <div ref={frame} className={styles.flat} data-game={view.game} data-player={player}>
      <div className={styles.opponent}>{children(player === 1 ? 0 : 1)}</div>
      <PickButtons
        {...common}
        label={gameTitle(view.game)}
        className={view.game === 'backgammon' ? points.points : squares.squares}
        buttons={getButtons(view, player)}
      />
      {view.game === 'backgammon' && <FlatDice state={view.state} />}
      {isChoosing && player !== null && (
        <div ref={choice} className={styles.choices}>
          <PickButtons {...common} label="Promote to" buttons={getPromotionButtons(player)} />
        </div>
      )}
      <div className={styles.user}>{children(player === 1 ? 1 : 0)}</div>
    </div>
  );
}
