/*
 * Links each game id to its engine and state type, and finds engines by ids that may be unknown.
 * Code with a known `GameId` indexes `GAME_ENGINES` and keeps the exact state type, while
 * `engineFor` accepts any string and returns an engine whose state is `unknown`.
 */
import type { GameId } from '#contract/places/tableGames.ts';
import { getKeys } from '../keys.ts';
import { type BackgammonState, backgammonEngine } from './backgammon/backgammonRules.ts';
import { type ChessState, chessEngine } from './chess/chessRules.ts';
import { type DraughtsState, draughtsEngine, turkishDraughtsEngine } from './draughts/draughtsRules.ts';
import type { GameEngine } from './gameEngine.ts';
import { type Okey101State, okey101Engine } from './okey/okey101Rules.ts';
import { type OkeyState, okeyEngine } from './okey/okeyRules.ts';

/**
 * `GAME_ENGINES` is typed by these entries, so a new `GameId` needs a state type here and an
 * engine with that same state there, or the code doesn't compile.
 */
export type GameStates = {
  readonly okey: OkeyState;
  readonly okey101: Okey101State;
  readonly chess: ChessState;
  readonly 'turkish-draughts': DraughtsState;
  readonly draughts: DraughtsState;
  readonly backgammon: BackgammonState;
};

/** In the order that players see the games. */
export const GAME_ENGINES: { readonly [Game in GameId]: GameEngine<GameStates[Game]> } = {
  okey: okeyEngine,
  okey101: okey101Engine,
  chess: chessEngine,
  'turkish-draughts': turkishDraughtsEngine,
  draughts: draughtsEngine,
  backgammon: backgammonEngine,
};

export const GAME_ORDER = getKeys(GAME_ENGINES);

export const MOVE_SECONDS = { fast: 15, normal: 30, slow: 60 } as const;

/** Returns the rules of a game, or null if this client doesn't know the game. */
export const engineFor = (id: string | null): GameEngine | null =>
  Object.values(GAME_ENGINES).find(engine => engine.id === id) ?? null;

export const gameTitle = (id: string | null): string => engineFor(id)?.title ?? 'Game';
