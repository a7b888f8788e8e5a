import type { ChessMove, GameMove } from '#contract/places/tableGames.ts';

/** A part of a board: a square or point by its number, the bar, a tray, or a piece that a pawn can be promoted to. */
export type BoardPick = number | 'bar' | 'off' | NonNullable<ChessMove['promotion']>;

/**
 * A mark on a part of the board: `last` belongs to the last move, `check` is a king in check, `selected` is
 * the selected piece, `goal` and `capture` are its possible moves, `stop` is a square on the way, and `choice`
 * is a piece to choose from.
 */
export type Mark = 'last' | 'check' | 'selected' | 'goal' | 'capture' | 'stop' | 'choice';
export type Marks = ReadonlyMap<BoardPick, ReadonlySet<Mark>>;

export const NO_MARKS: Marks = new Map();

/** Creates an entry with the same mark for each part of the board. */
export const marked = (mark: Mark, picks: Iterable<BoardPick>) =>
  [...picks].map(pick => [pick, mark] as const);

export function marksFrom(pairs: readonly (readonly [BoardPick, Mark])[]): Marks {
  const marks = new Map<BoardPick, Set<Mark>>();
  for (const [pick, mark] of pairs) marks.set(pick, (marks.get(pick) ?? new Set()).add(mark));
  return marks;
}

export type ClickResult<Selection> = { readonly sel: Selection | null; readonly move: GameMove | null };
export const NO_CHANGE = { sel: null, move: null } as const;
