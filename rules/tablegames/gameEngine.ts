import type { GameId, GameMove, GameResult, PlayerIndex } from '#contract/places/tableGames.ts';

/** A move that its player's client has checked, with everything the server needs to log it. */
export type PreparedMove = {
  /** The index that this move must get in the log. */
  readonly expectedIndex: number;
  readonly move: GameMove;
  readonly nextSeat: PlayerIndex | null;
  readonly outcome: GameResult | null;
};

/**
 * The rules of one game. They are pure and deterministic. A state is never changed in place: `apply` returns a new one.
 * Moves come from other people's devices, so `apply` accepts any input. If it isn't a legal move, it throws an error that
 * starts with "Illegal move: ".
 */
export type GameEngine<State = unknown> = {
  readonly id: GameId;
  readonly title: string;
  readonly playerCounts: readonly number[];
  init(start: { readonly seed: number; readonly players: number }): State;
  turn(state: State): PlayerIndex | null;
  legalMoves(state: State): readonly GameMove[];
  apply(state: State, seat: PlayerIndex, move: unknown): State;
  result(state: State): GameResult | null;
  /** Returns what a player can see, or what spectators can see if `seat` is null. A hidden tile is −1. */
  view(state: State, seat: PlayerIndex | null): State;
  /** Returns the move for a player whose time has run out. Null means that they resign. */
  timeoutMove(state: State): GameMove | null;
};
