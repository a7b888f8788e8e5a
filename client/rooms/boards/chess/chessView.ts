/*
 * Connects the chess rules to the shared board view. The view state gives the standing pieces, and
 * a selection lifts one of them or, during a promotion, adds a picker above the board. Squares
 * count from a1 = 0 in rows of 8, whereas the rows of the board are counted from the far side, so
 * `getCentre` and the function given to `buildBoardGrid` both flip the rank and must stay in step.
 */
import { Mesh } from 'three';
import { type ChessPiece, type ChessSide, fileOf, rankOf } from '#rules/tablegames/chess/chessBoard.ts';
import type { ChessState } from '#rules/tablegames/chess/chessRules.ts';
import type { Triple } from '#scene/pieces.ts';
import { BOARD_COLORS } from '../board/boardColors.ts';
import { type BoardView, createBoardView } from '../board/boardView.ts';
import type { MeshCache } from '../board/meshCache.ts';
import type { PlacedPiece } from '../board/pieceSet.ts';
import type { BoardPick } from '../board/play.ts';
import { block } from '../board/shapes.ts';
import { buildBoardGrid, CELL, getCellCentre, LAMP_EDGE, squareMark } from '../board/squareBoard.ts';
import { getChessPiece, getChessSide } from './chessKinds.ts';
import { chessPieceMesh } from './chessPieces.ts';
import { type ChessSelection, chessBoardClick, getChessMarks, PROMOTIONS } from './chessPlay.ts';

const FOOT = 0.088;
const PICKER_HEIGHT = 0.3;
const PICKER_EDGE = 0.4;

/**
 * e2 has rank index 1, so it lies in row 7 − 1 = 6, the second row from player 0.
 */
const getCentre = (square: number): Triple => getCellCentre(fileOf(square), 7 - rankOf(square));
const describePiece = (piece: ChessPiece) => ({
  kind: piece,
  // The mesh is made only when `make` is called, so listing the pieces costs little.
  make: (cache: MeshCache) => chessPieceMesh(cache, piece),
});

/** Shows the pieces that a pawn can be promoted to, in a row on a dark plate above the last rank. */
function createPromotionPicker(square: number, player: ChessSide, pointed: BoardPick | null): PlacedPiece[] {
  const [middle, , z] = getCentre(square);
  // The x of the first of four pieces. The middle of the row is kept within ±0.4: for a pawn on
  // the a-file, −0.595 becomes −0.4, and the pieces stand from −0.655 to −0.145.
  const x = Math.min(PICKER_EDGE, Math.max(-PICKER_EDGE, middle)) - 1.5 * CELL;
  // The tray has no `pick`, as it is not something to choose.
  const tray: PlacedPiece = {
    spot: 'tray',
    kind: 'tray',
    player,
    at: [x + 1.5 * CELL, PICKER_HEIGHT - 0.005, z],
    make: cache =>
      new Mesh(
        cache.geometry('tray', block([0.7, 0.01, 0.18], 0.004)),
        cache.material(BOARD_COLORS.ebony, 0.6),
      ),
  };
  // The spots are strings such as 'to q', so they can't clash with the square numbers of the
  // standing pieces.
  const pieces = PROMOTIONS.map(
    (piece, at): PlacedPiece => ({
      spot: `to ${piece}`,
      ...describePiece(getChessPiece(player, piece)),
      player,
      at: [x + at * CELL, PICKER_HEIGHT, z],
      pick: piece,
      isLifted: piece === pointed,
    }),
  );
  return [tray, ...pieces];
}

function pieces(
  state: ChessState,
  selection: ChessSelection | null,
  pointed: BoardPick | null,
): PlacedPiece[] {
  // The index in `board` is the square number, so empty squares must be dropped here and not
  // filtered out beforehand.
  const standing = state.board.flatMap((piece, square): PlacedPiece[] =>
    piece === null
      ? []
      : [
          {
            spot: square,
            ...describePiece(piece),
            player: getChessSide(piece),
            at: getCentre(square),
            pick: square,
            isLifted: selection?.from === square,
            foot: FOOT,
          },
        ],
  );
  const promotingOn = selection?.promotingOn;
  // The move has not been played yet, so `state.side` is still the player who promotes, and the
  // pawn still stands on its old square.
  return promotingOn === undefined
    ? standing
    : [...standing, ...createPromotionPicker(promotingOn, state.side, pointed)];
}

export const createChessView = (): BoardView =>
  createBoardView<ChessState, ChessSelection>({
    getState: view => (view.game === 'chess' ? view.state : null),
    lampEdge: LAMP_EDGE,
    // The inverse of `getCentre`: column 4 in row 7 is square 4, and column 0 in row 0 is square
    // 56.
    build: (cache, board) => buildBoardGrid(cache, board, (column, row) => (7 - row) * 8 + column),
    pieces,
    marks: getChessMarks,
    // The promotion pieces have letters as picks and get no drawn mark.
    drawMark: (cache, mark, pick) =>
      typeof pick === 'number' ? squareMark(cache, mark, getCentre(pick)) : [],
    click: chessBoardClick,
  });
