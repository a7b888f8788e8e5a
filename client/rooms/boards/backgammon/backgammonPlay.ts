/*
 * Turns a click into a new selection or a finished move, and lists the places to highlight. A
 * selection carries the moves found when its checker was picked, so the next click only has to
 * look for its target among them. The caller keeps the selection and passes it in again.
 */
import type { BackgammonMove, PlayerIndex } from '#contract/places/tableGames.ts';
import { type BackgammonState, backgammonMovesFrom } from '#rules/tablegames/backgammon/backgammonRules.ts';
import { type BoardPick, type ClickResult, type Marks, marked, marksFrom, NO_CHANGE } from '../board/play.ts';

export type BackgammonSelection = {
  readonly from: BackgammonMove['from'];
  readonly moves: readonly BackgammonMove[];
};

/** The other player's checkers can't be selected, because they have no moves. */
export function backgammonBoardClick(
  state: BackgammonState,
  seat: PlayerIndex,
  selection: BackgammonSelection | null,
  pick: BoardPick | null,
): ClickResult<BackgammonSelection> {
  if (seat !== state.turn) return NO_CHANGE;
  // Checked before a new selection, because a goal can also hold checkers of the same player that
  // could be selected.
  const move = selection?.moves.find(({ to }) => to === pick);
  if (move) return { sel: null, move };
  if (typeof pick !== 'number' && pick !== 'bar') return NO_CHANGE;
  const moves = backgammonMovesFrom(state, pick);
  return moves.length > 0 ? { sel: { from: pick, moves }, move: null } : NO_CHANGE;
}

export const getBackgammonMarks = (_state: BackgammonState, selection: BackgammonSelection | null): Marks =>
  marksFrom(
    selection
      ? [
          ...marked('selected', [selection.from]),
          ...marked(
            'goal',
            selection.moves.map(({ to }) => to),
          ),
        ]
      : [],
  );
