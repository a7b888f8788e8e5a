import type { Group } from 'three';
import type { PlayerIndex } from '#contract/places/tableGames.ts';
import { type ChessPiece, fileOf, rankOf } from '#rules/tablegames/chess/chessBoard.ts';
import { type ChessState, chessMovesFrom } from '#rules/tablegames/chessRules.ts';
import type { Triple } from '#scene/pieces.ts';
import { type BoardView, createBoardView } from '../table/boardView.ts';
import { plate } from '../table/marks.ts';
import type { MeshCache } from '../table/meshCache.ts';
import type { PlacedPiece } from '../table/pieceSet.ts';
import { buildBoardGrid, CELL, cellCentre, LAMP_EDGE, squareMarks } from '../table/squareBoard.ts';
import { type ChessSelection, chessBoardClick, PROMOTIONS } from './chessClick.ts';
import { chessPieceMesh } from './chessPieces.ts';

const FOOT = 0.088;
const PICKER_HEIGHT = 0.3;
const PICKER_EDGE = 0.4;

const centreOf = (square: number): Triple => cellCentre(fileOf(square), 7 - rankOf(square));
const upperCase = <Letter extends string>(letter: Letter) => letter.toUpperCase() as Uppercase<Letter>;
const look = (piece: ChessPiece) => ({
  kind: piece,
  make: (cache: MeshCache) => chessPieceMesh(cache, piece),
});
const playerOf = (piece: ChessPiece): PlayerIndex => (piece === piece.toLowerCase() ? 1 : 0);

/** Where the queen stands among the pieces to promote to, which float in a row over the last rank. */
function pickerStart(square: number): Triple {
  const [x, , z] = centreOf(square);
  return [Math.min(PICKER_EDGE, Math.max(-PICKER_EDGE, x)) - 1.5 * CELL, PICKER_HEIGHT, z];
}

function pickerPieces(square: number, player: PlayerIndex): PlacedPiece[] {
  const [x, y, z] = pickerStart(square);
  return PROMOTIONS.map((piece, at) => ({
    spot: `to ${piece}`,
    ...look(player === 0 ? upperCase(piece) : piece),
    player,
    at: [x + at * CELL, y, z],
    pick: piece,
  }));
}

function pieces(
  state: ChessState,
  seat: PlayerIndex | null,
  selection: ChessSelection | null,
): PlacedPiece[] {
  const standing = state.board.flatMap((piece, square): PlacedPiece[] =>
    piece === null
      ? []
      : [
          {
            spot: square,
            ...look(piece),
            player: playerOf(piece),
            at: centreOf(square),
            pick: square,
            isLifted: selection?.from === square,
            foot: FOOT,
          },
        ],
  );
  const promotingOn = selection?.promotingOn;
  return promotingOn === undefined || seat === null
    ? standing
    : [...standing, ...pickerPieces(promotingOn, seat)];
}

function draw(
  cache: MeshCache,
  group: Group,
  state: ChessState,
  seat: PlayerIndex | null,
  selection: ChessSelection | null,
): void {
  const marks = squareMarks(cache, group);
  if (state.lastMove) {
    marks.framed(centreOf(state.lastMove.from), 'last');
    marks.filled(centreOf(state.lastMove.to), 'last', 0.4);
  }
  const king = state.check ? state.board.indexOf(state.side === 0 ? 'K' : 'k') : -1;
  if (king >= 0) marks.filled(centreOf(king), 'check', 0.6);
  if (!selection || seat === null) return;
  marks.filled(centreOf(selection.from), 'select', 0.6);
  for (const to of new Set(chessMovesFrom(state, selection.from).map(move => move.to))) {
    if (state.board[to]) marks.taken(centreOf(to));
    else marks.goal(centreOf(to));
  }
  if (selection.promotingOn === undefined) return;
  const [x, y, z] = pickerStart(selection.promotingOn);
  group.add(
    plate(cache, { size: [0.7, 0.18], at: [x + 0.255, y - 0.002, z], color: '#241914', opacity: 0.8 }),
  );
}

/** Chess on the table. */
export const createChessView = (): BoardView =>
  createBoardView<ChessState, ChessSelection>('chess', {
    stateOf: view => (view.game === 'chess' ? view.state : null),
    lampEdge: LAMP_EDGE,
    build: (cache, board) => buildBoardGrid(cache, board, (column, row) => (7 - row) * 8 + column),
    pieces,
    draw,
    click: chessBoardClick,
  });
