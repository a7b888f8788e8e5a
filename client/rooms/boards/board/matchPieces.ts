import type { PlayerIndex } from '#contract/places/tableGames.ts';

export type KnownPiece = {
  /** A square, or a position in a stack of checkers. */
  readonly spot: string | number;
  /** Pieces with the same kind look the same. */
  readonly kind: string;
  readonly player: PlayerIndex;
};

/**
 * For each piece after a move, finds the same piece before the move; undefined for new pieces. Prefers pieces that stayed,
 * then pieces of the same kind that moved, then any piece of the same player, such as a pawn that was promoted.
 */
export function matchPieces<Piece extends KnownPiece>(
  before: readonly Piece[],
  after: readonly KnownPiece[],
): readonly (Piece | undefined)[] {
  const matched: (Piece | undefined)[] = after.map(() => undefined);
  const left = new Set(before);
  const isSame: readonly ((one: KnownPiece, other: KnownPiece) => boolean)[] = [
    (one, other) => one.spot === other.spot && one.kind === other.kind,
    (one, other) => one.kind === other.kind,
    (one, other) => one.player === other.player,
  ];
  for (const same of isSame)
    for (const [at, piece] of after.entries()) {
      if (matched[at]) continue;
      const was = [...left].find(other => same(piece, other));
      if (!was) continue;
      matched[at] = was;
      left.delete(was);
    }
  return matched;
}
