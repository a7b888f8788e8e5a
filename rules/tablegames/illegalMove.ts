import type { PlayerIndex } from '#contract/places/tableGames.ts';

/** The refusal of a move; screens show the text, some of them without its beginning. */
export function illegalMove(reason: string): Error {
  return new Error(`Illegal move: ${reason}`);
}

/** Refuses moves out of turn, and every move once the game is over: then it is nobody's turn. */
export function requireTurn(turn: PlayerIndex | null, seat: PlayerIndex): void {
  if (turn === null) throw illegalMove('game is over');
  if (seat !== turn) throw illegalMove('not your turn');
}

type Fields = Readonly<Record<string, unknown>>;

/** The fields of whatever was sent as a move: none when it is no record at all. It may be huge, so it is not copied. */
export function moveFields(move: unknown): Fields {
  return typeof move === 'object' && move !== null && !Array.isArray(move) ? (move as Fields) : {};
}

const isShort = (value: unknown) =>
  typeof value === 'number' || (typeof value === 'string' && value.length <= 3);

/** The refusal of a move from one place to another. It repeats only what a move can hold. */
export function illegalStep({ from, to, promotion }: Fields): Error {
  const said = Object.entries({ from, to, promotion }).filter(([, value]) => isShort(value));
  return illegalMove(JSON.stringify(Object.fromEntries(said)));
}
