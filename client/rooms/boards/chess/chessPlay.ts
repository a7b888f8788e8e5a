/*
 * Turns picks on a chess board into selections and moves, and a selection into marks. Nothing is
 * stored here: the caller passes the current selection in and keeps the `sel` that comes back. A
 * normal move takes two picks, the piece and its goal, and a promotion takes a third for the new
 * piece.
 */
import type { PlayerIndex } from '#contract/places/tableGames.ts';
import { type ChessState, chessMovesFrom } from '#rules/tablegames/chess/chessRules.ts';
import { type BoardPick, type ClickResult, type Marks, marked, marksFrom, NO_CHANGE } from '../board/play.ts';

export type ChessSelection = {
  readonly from: number;
  /** The square on the last rank where a pawn is being promoted. */
  readonly promotingOn?: number;
};

export const PROMOTIONS = ['q', 'r', 'b', 'n'] as const;

export function chessBoardClick(
  state: ChessState,
  seat: PlayerIndex,
  selection: ChessSelection | null,
  pick: BoardPick | null,
): ClickResult<ChessSelection> {
  // `NO_CHANGE` has a null `sel`, so returning it also drops a selection.
  if (state.result || seat !== state.side) return NO_CHANGE;
  const moves = selection ? chessMovesFrom(state, selection.from) : [];
  // This must come before the test for a number, because the promotion picks are letters.
  if (selection?.promotingOn !== undefined) {
    const to = selection.promotingOn;
    const move = moves.find(({ to: end, promotion }) => end === to && promotion === pick);
    return { sel: null, move: move ?? null };
  }
  if (typeof pick !== 'number') return NO_CHANGE;
  const there = moves.find(({ to }) => to === pick);
  // `find` returns the first of the moves to this square. Its promotion is not used, only the fact
  // that it has one.
  if (selection && there?.promotion) return { sel: { ...selection, promotingOn: pick }, move: null };
  if (there) return { sel: null, move: there };
  return chessMovesFrom(state, pick).length > 0 ? { sel: { from: pick }, move: null } : NO_CHANGE;
}

/**
 * Marks the last move, a king in check, the selected piece and its moves, and the pieces that a pawn can be promoted to.
 */
export function getChessMarks(state: ChessState, selection: ChessSelection | null): Marks {
  const { board, lastMove, check, side } = state;
  // A promotion square occurs once per piece in this list, but `marksFrom` collects marks in sets,
  // so it is marked once.
  const goals = selection ? chessMovesFrom(state, selection.from).map(({ to }) => to) : [];
  return marksFrom([
    ...marked('last', lastMove ? [lastMove.from, lastMove.to] : []),
    ...marked('check', check ? [board.indexOf(side === 0 ? 'K' : 'k')] : []),
    ...marked('selected', selection ? [selection.from] : []),
    ...marked(
      'capture',
      goals.filter(to => board[to]),
    ),
    ...marked(
      'goal',
      goals.filter(to => !board[to]),
    ),
    ...marked('choice', selection?.promotingOn === undefined ? [] : PROMOTIONS),
  ]);
}
