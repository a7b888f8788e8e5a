import type { GameId, PlayerIndex } from '#contract/places/tableGames.ts';
import { GAME_ENGINES, type GameStates } from './gameEngines.ts';

/** A game with its state. Checking `game` also narrows the type of `state`. */
export type GameInPlay<Game extends GameId = GameId> = {
  readonly [Id in Game]: { readonly game: Id; readonly state: GameStates[Id] };
}[Game];

export const startGame = <Game extends GameId>(
  game: Game,
  start: { readonly seed: number; readonly players: number },
): GameInPlay<Game> => ({ game, state: GAME_ENGINES[game].init(start) });

export const playMove = <Game extends GameId>(
  { game, state }: GameInPlay<Game>,
  seat: PlayerIndex,
  move: unknown,
): GameInPlay<Game> => ({ game, state: GAME_ENGINES[game].apply(state, seat, move) });

/** Returns the game as a player can see it, or as spectators can see it if `seat` is null. */
export const getPlayerView = <Game extends GameId>(
  { game, state }: GameInPlay<Game>,
  seat: PlayerIndex | null,
): GameInPlay<Game> => ({ game, state: GAME_ENGINES[game].view(state, seat) });
