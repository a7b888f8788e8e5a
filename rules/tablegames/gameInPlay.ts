import type { GameId, PlayerIndex } from '#contract/places/tableGames.ts';
import { GAME_ENGINES, type GameStates } from './gameEngines.ts';

/** A game with its state: asking which game it is tells the type of the state. */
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

/** The game as a player may see it, or with null a spectator. */
export const viewOfPlayer = <Game extends GameId>(
  { game, state }: GameInPlay<Game>,
  seat: PlayerIndex | null,
): GameInPlay<Game> => ({ game, state: GAME_ENGINES[game].view(state, seat) });
