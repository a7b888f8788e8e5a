import type { PlayerIndex } from '#contract/places/tableGames.ts';

/** Returns the error for an illegal move. Screens show its text, some of them without the prefix. */
export function illegalMove(reason: string): Error {
  return new Error(`Illegal move: ${reason}`);
}

/** Rejects moves out of turn, and all moves once the game is over. */
export function requireTurn(turn: PlayerIndex | null, seat: PlayerIndex): void {
  if (turn === null) throw illegalMove('game is over');
  if (seat !== turn) throw illegalMove('not your turn');
}

type Fields = Readonly<Record<string, unknown>>;

/** Returns the move as an object, or an empty object if it isn't one. The input may be huge, so it isn't copied. */
export function moveFields(move: unknown): Fields {
  return typeof move === 'object' && move !== null && !Array.isArray(move) ? (move as Fields) : {};
}

const isShort = (value: unknown) =>
  typeof value === 'number' || (typeof value === 'string' && value.length <= 3);

/** Returns the error for a move from one place to another. Leaves out long values, because the input may be huge. */
export function illegalStep({ from, to, promotion }: Fields): Error {
  const given = Object.entries({ from, to, promotion }).filter(([, value]) => isShort(value));
  return illegalMove(JSON.stringify(Object.fromEntries(given)));
}
