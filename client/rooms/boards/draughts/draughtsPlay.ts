import type { DraughtsMove, PlayerIndex } from '#contract/places/tableGames.ts';
import type { DraughtsState } from '#rules/tablegames/draughts/draughtsRules.ts';
import { type BoardPick, type ClickResult, type Marks, marked, marksFrom, NO_CHANGE } from '../board/play.ts';

export type DraughtsSelection = {
  /** The moves that are still possible. They have the same path up to `step`. */
  readonly moves: readonly DraughtsMove[];
  /** Index of the piece's current square on its path. 0 is where it started. */
  readonly step: number;
};

export type LegalMovesFrom = (state: DraughtsState, square: number) => readonly DraughtsMove[];

/** Continues the selected piece's path to `square`. Null if no path leads there. */
function continuePath(
  { moves, step }: DraughtsSelection,
  square: number,
): ClickResult<DraughtsSelection> | null {
  const left = moves.filter(({ path }) => path[step + 1] === square);
  const ended = left.find(({ path }) => path.length === step + 2);
  const [first] = left;
  if (ended) return { sel: null, move: ended };
  if (first)
    return left.length === 1
      ? { sel: null, move: first }
      : { sel: { moves: left, step: step + 1 }, move: null };
  const straight = moves.find(({ path }) => path.at(-1) === square);
  return straight ? { sel: null, move: straight } : null;
}

/** Returns a function that handles a player's click on a draughts board, with the legal moves of its variant. */
export const draughtsBoardClick =
  (legalMovesFrom: LegalMovesFrom) =>
  (
    state: DraughtsState,
    seat: PlayerIndex,
    selection: DraughtsSelection | null,
    pick: BoardPick | null,
  ): ClickResult<DraughtsSelection> => {
    if (state.result || seat !== state.turn || typeof pick !== 'number') return NO_CHANGE;
    const followed = selection && continuePath(selection, pick);
    if (followed) return followed;
    const moves = legalMovesFrom(state, pick);
    return moves.length > 0 ? { sel: { moves, step: 0 }, move: null } : NO_CHANGE;
  };

/** Marks the last move, the path of the selected piece so far, and where it can go. */
export function getDraughtsMarks({ last }: DraughtsState, selection: DraughtsSelection | null): Marks {
  const { moves, step } = selection ?? { moves: [], step: 0 };
  const goals = new Set(moves.flatMap(({ path }) => path.slice(-1)));
  const stops = moves.flatMap(({ path }) => path.slice(step + 1, -1));
  return marksFrom([
    ...marked('last', last?.path ?? []),
    ...marked('selected', moves[0]?.path.slice(0, step + 1) ?? []),
    ...marked('goal', goals),
    ...marked(
      'stop',
      stops.filter(square => !goals.has(square)),
    ),
  ]);
}
