import type { PlayerIndex } from '#contract/places/tableGames.ts';

/** The refusal of a move; screens show the text, some of them without its beginning. */
export function illegalMove(reason: string): Error {
  return new Error(`Illegal move: ${reason}`);
}

/** Refuses any move once the game is over (no one's turn), and the moves of whoever is not to move. */
export function requireTurn(turn: PlayerIndex | null, seat: PlayerIndex): void {
  if (turn === null) throw illegalMove('game is over');
  if (seat !== turn) throw illegalMove('not your turn');
}

/** The fields of whatever was sent as a move: none when it is no record at all. */
export function moveFields(move: unknown): Readonly<Record<string, unknown>> {
  return typeof move === 'object' && move !== null ? { ...move } : {};
}
