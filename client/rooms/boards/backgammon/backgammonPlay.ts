import type { BackgammonMove, PlayerIndex } from '#contract/places/tableGames.ts';
import { type BackgammonState, backgammonMovesFrom } from '#rules/tablegames/backgammon/backgammonRules.ts';
import {
  type BoardPick,
  type Clicked,
  type Marks,
  marked,
  marksFrom,
  NOTHING_CLICKED,
} from '../board/play.ts';

export type BackgammonSelection = {
  readonly from: BackgammonMove['from'];
  readonly moves: readonly BackgammonMove[];
};

/** Handles a player's click on the backgammon board. Only their own checkers have moves. */
export function backgammonBoardClick(
  state: BackgammonState,
  seat: PlayerIndex,
  selection: BackgammonSelection | null,
  pick: BoardPick | null,
): Clicked<BackgammonSelection> {
  if (seat !== state.turn) return NOTHING_CLICKED;
  const move = selection?.moves.find(({ to }) => to === pick);
  if (move) return { sel: null, move };
  if (typeof pick !== 'number' && pick !== 'bar') return NOTHING_CLICKED;
  const moves = backgammonMovesFrom(state, pick);
  return moves.length > 0 ? { sel: { from: pick, moves }, move: null } : NOTHING_CLICKED;
}

/** Marks the selected checker, and where it can move. */
export const backgammonMarks = (_state: BackgammonState, selection: BackgammonSelection | null): Marks =>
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
