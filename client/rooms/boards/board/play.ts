import type { ChessMove, GameMove } from '#contract/places/tableGames.ts';

/** What a part of a board stands for: a square or a point by its number, the bar, a tray, or a piece to promote to. */
export type BoardPick = number | 'bar' | 'off' | NonNullable<ChessMove['promotion']>;

/**
 * What is to be seen of a part of a board: it belongs to the last move, the king on it is in check, its piece is
 * selected, that piece can go there or take what stands there, it comes past on the way, or it is one of the pieces
 * to choose from.
 */
export type Mark = 'last' | 'check' | 'selected' | 'goal' | 'capture' | 'stop' | 'choice';
export type Marks = ReadonlyMap<BoardPick, ReadonlySet<Mark>>;

export const NO_MARKS: Marks = new Map();

/** The marks of the same kind on several parts. */
export const marked = (mark: Mark, picks: Iterable<BoardPick>) =>
  [...picks].map(pick => [pick, mark] as const);

export function marksFrom(pairs: readonly (readonly [BoardPick, Mark])[]): Marks {
  const marks = new Map<BoardPick, Set<Mark>>();
  for (const [pick, mark] of pairs) marks.set(pick, (marks.get(pick) ?? new Set()).add(mark));
  return marks;
}

/** What a click changes: what is selected from now on, or the move that it makes. */
export type Clicked<Selection> = { readonly sel: Selection | null; readonly move: GameMove | null };
export const NOTHING_CLICKED = { sel: null, move: null } as const;
