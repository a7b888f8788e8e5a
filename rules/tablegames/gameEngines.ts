import type { GameEngine, GameId } from '#contract/places/tableGames.ts';
import { backgammonEngine } from './backgammonRules.ts';
import { chessEngine } from './chessRules.ts';
import { draughtsEngine, turkishDraughtsEngine } from './draughtsRules.ts';
import { okey101Engine } from './okey101Rules.ts';
import { okeyEngine } from './okeyRules.ts';

export const GAME_ENGINES: Readonly<Record<GameId, GameEngine>> = {
  okey: okeyEngine,
  okey101: okey101Engine,
  chess: chessEngine,
  'turkish-draughts': turkishDraughtsEngine,
  draughts: draughtsEngine,
  backgammon: backgammonEngine,
};

/** The order in which players choose a game. */
export const GAME_ORDER: readonly GameId[] = [
  'okey',
  'okey101',
  'chess',
  'turkish-draughts',
  'draughts',
  'backgammon',
];

/** Seconds for each move at a table's speed. */
export const MOVE_SECONDS = { fast: 15, normal: 30, slow: 60 } as const;

/** The rules of a game; null for a game this client does not know. */
export const engineFor = (id: string | null): GameEngine | null =>
  Object.values(GAME_ENGINES).find(engine => engine.id === id) ?? null;

export const gameTitle = (id: string | null): string => engineFor(id)?.title ?? 'Game';
