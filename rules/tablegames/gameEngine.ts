import type { GameId, GameMove, GameResult, PlayerIndex } from '#contract/places/tableGames.ts';

/** A move checked by its player's client, with what the server needs to log it. */
export type PreparedMove = {
  /** The log position this move must get. */
  readonly expectedIndex: number;
  readonly move: GameMove;
  readonly nextSeat: PlayerIndex | null;
  readonly outcome: GameResult | null;
};

/**
 * One game's rules: pure and deterministic. A state is never changed in place; `apply` returns a new one.
 * Moves come from other people's machines, so `apply` takes anything and refuses what is not a legal move
 * with an error that begins "Illegal move: ".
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
  /** What that player may see, or with null a spectator; a hidden tile is −1. */
  view(state: State, seat: PlayerIndex | null): State;
  /** What to play for a player whose time has run out; null means resign. */
  timeoutMove(state: State): GameMove | null;
};
