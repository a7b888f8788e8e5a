/*
 * Builds the button lists for chess, draughts and the choice of a promotion piece. Both boards
 * start from the same 64 cells in viewing order, then look up the piece, its name and its picture.
 * Chess stores its squares from the other end, so a cell is converted before the lookup, while
 * draughts uses the cell itself as its pick. The picks must match the numbering of the game's
 * state, because they are also the keys of the marks.
 */
import type { PlayerIndex } from '#contract/places/tableGames.ts';
import { type ChessPiece, squareName } from '#rules/tablegames/chess/chessBoard.ts';
import type { ChessState } from '#rules/tablegames/chess/chessRules.ts';
import type { DraughtsState } from '#rules/tablegames/draughts/draughtsRules.ts';
import { getOwner } from '#rules/tablegames/draughts/draughtsTurns.ts';
import { getColumn, getRow } from '#rules/tablegames/squareGrid.ts';
import { type ChessKind, getChessKind, getChessPiece, getChessSide } from '../chess/chessKinds.ts';
import { PROMOTIONS } from '../chess/chessPlay.ts';
import { ChessPicture } from './ChessPicture.tsx';
import { FlatPiece } from './FlatPiece.tsx';
import type { PickButton } from './PickButtons.tsx';
import styles from './squares.module.css';

const NAMES: Readonly<Record<ChessKind, string>> = {
  p: 'pawn',
  n: 'knight',
  b: 'bishop',
  r: 'rook',
  q: 'queen',
  k: 'king',
};
const COLORS = ['white', 'black'] as const;

const getPieceName = (piece: ChessPiece): string =>
  `${COLORS[getChessSide(piece)]} ${NAMES[getChessKind(piece)]}`;

/**
 * Returns the 64 cells of a board in the order in which the player sees them, from the top left. They are
 * numbered as player 0 sees them.
 */
function getCells(player: PlayerIndex | null): readonly number[] {
  // A new array on each call, so reversing it in place affects no other caller. For player 1 the
  // list runs from 63 down to 0, which turns the board by half a turn.
  const all = Array.from({ length: 64 }, (_, cell) => cell);
  return player === 1 ? all.reverse() : all;
}

/**
 * Takes a cell, not a chess square: flipping the row changes whether the sum is odd, which would
 * swap the colours. Cell 0 gives 0 and is light, cell 1 gives 1 and is dark.
 */
const getSquareClass = (cell: number) => ((getRow(cell) + getColumn(cell)) % 2 ? styles.dark : undefined);

export const getChessButtons = ({ board }: ChessState, player: PlayerIndex | null): readonly PickButton[] =>
  getCells(player).map(cell => {
    // Flips the row and keeps the column. Cell 0, at the top left for player 0, becomes (7 - 0) *
    // 8 + 0 = 56, and cell 63 becomes 0 * 8 + 7 = 7.
    const square = (7 - getRow(cell)) * 8 + getColumn(cell);
    const piece = board[square];
    const name = squareName(square);
    return {
      pick: square,
      label: piece ? `${name}, ${getPieceName(piece)}` : name,
      className: getSquareClass(cell),
      children: piece && <ChessPicture piece={piece} />,
    };
  });

export const getDraughtsButtons = (
  { board }: DraughtsState,
  player: PlayerIndex | null,
): readonly PickButton[] =>
  getCells(player).map(cell => {
    const piece = board[cell] ?? 0;
    const owner = getOwner(piece);
    // The names of squares count the rows from player 0's side, as in chess.
    const name = squareName((7 - getRow(cell)) * 8 + getColumn(cell));
    // Kings have even numbers. The 0 of an empty square is even too, but isKing is used only where
    // there is an owner.
    const isKing = piece % 2 === 0;
    return {
      pick: cell,
      label: owner === null ? name : `${name}, ${COLORS[owner === 0 ? 0 : 1]} ${isKing ? 'king' : 'man'}`,
      className: getSquareClass(cell),
      children: owner !== null && <FlatPiece player={owner} isKing={isKing} />,
    };
  });

/**
 * The picks are piece letters instead of square numbers, so they can share the marks and the pick
 * handler with the board.
 */
export const getPromotionButtons = (side: PlayerIndex): readonly PickButton[] =>
  PROMOTIONS.map(pick => ({
    pick,
    label: NAMES[pick],
    children: <ChessPicture piece={getChessPiece(side === 0 ? 0 : 1, pick)} />,
  }));
