/*
 * The case of a piece's letter holds its side: 'N' is kind 'n' of side 0, and 'n' is the same kind
 * of side 1.
 */
import type { ChessPiece, ChessSide } from '#rules/tablegames/chess/chessBoard.ts';

export type ChessKind = Lowercase<ChessPiece>;

export const getChessKind = (piece: ChessPiece) => piece.toLowerCase() as ChessKind;
export const getChessSide = (piece: ChessPiece): ChessSide => (piece === getChessKind(piece) ? 1 : 0);
export const getChessPiece = (side: ChessSide, kind: ChessKind): ChessPiece =>
  side === 1 ? kind : (kind.toUpperCase() as Uppercase<ChessKind>);
