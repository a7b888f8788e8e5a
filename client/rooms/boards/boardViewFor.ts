/*
 * Chooses the view that draws a game and handles its clicks.
 */
import type { GameId } from '#contract/places/tableGames.ts';
import { createBackgammonView } from './backgammon/backgammonView.ts';
import type { BoardView } from './board/boardView.ts';
import { createChessView } from './chess/chessView.ts';
import { createDraughtsView } from './draughts/draughtsView.ts';

/** Returns null for games with tiles, which have no 3D board. */
export function boardViewFor(game: GameId): BoardView | null {
  // There is no default, so TypeScript reports a new `GameId` that has no case here. Both kinds of
  // draughts share a view, which needs `game` to pick its rules.
  switch (game) {
    case 'chess':
      return createChessView();
    case 'draughts':
    case 'turkish-draughts':
      return createDraughtsView(game);
    case 'backgammon':
      return createBackgammonView();
    case 'okey':
    case 'okey101':
      return null;
  }
}
