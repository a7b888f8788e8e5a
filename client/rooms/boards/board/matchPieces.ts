import type { PlayerIndex } from '#contract/places/tableGames.ts';

export type KnownPiece = {
  /** Where it stands: a square, or a place in a row of checkers. */
  readonly spot: string | number;
  /** What it looks like. */
  readonly kind: string;
  readonly player: PlayerIndex;
};

/**
 * Which piece each of the pieces was before a move; undefined for one that is new. A piece that stayed is itself; one
 * that is missing has gone to where one like it has come, and a pawn has become what its player has now.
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
