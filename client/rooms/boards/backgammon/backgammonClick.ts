/*
 * Turns a click on the backgammon board into a selection, a move or nothing. The first click
 * selects a starting place together with its legal moves, and the next one plays the move that
 * ends where the player clicked. It keeps no state, so the caller must pass the selection back in.
 */
import type { BackgammonMove, PlayerIndex } from '#contract/places/tableGames.ts';
import { type BackgammonState, backgammonMovesFrom } from '#rules/tablegames/backgammonRules.ts';
import { type Clicked, NOTHING_CLICKED } from '../table/boardView.ts';
import type { Pick } from '../table/picking.ts';

export type BackgammonSelection = {
  readonly from: BackgammonMove['from'];
  readonly moves: readonly BackgammonMove[];
};

/** What a player's click on the backgammon board does. Only their own checkers have moves. */
export function backgammonBoardClick(
  state: BackgammonState,
  seat: PlayerIndex,
  selection: BackgammonSelection | null,
  pick: Pick | null,
): Clicked<BackgammonSelection> {
  if (seat !== state.turn) return NOTHING_CLICKED;
  // Destinations are checked before starting places, so a click on a point that is both plays the
  // move.
  const move = selection?.moves.find(({ to }) => to === pick);
  if (move) return { sel: null, move };
  // Checkers can start only from a numbered point or the bar.
  if (typeof pick !== 'number' && pick !== 'bar') return NOTHING_CLICKED;
  const moves = backgammonMovesFrom(state, pick);
  return moves.length > 0 ? { sel: { from: pick, moves }, move: null } : NOTHING_CLICKED;
}
