import type { ChessMove } from '#contract/places/tableGames.ts';
import {
  CHESS_PIECES,
  type ChessBoard,
  fileName,
  fileOf,
  rankOf,
  squareName,
  squareNamed,
} from './chessBoard.ts';
import { type ChessPosition, isInCheck, legalChessMoves, playChessMove } from './chessMoves.ts';

/** Returns a move in standard algebraic notation, such as Nbd2, exd8=Q+ or O-O. */
export function toSan(position: ChessPosition, move: ChessMove): string {
  const after = playChessMove(position, move);
  const check = isInCheck(after.position);
  const mate = check && legalChessMoves(after.position).length === 0;
  return `${moveText(position, move, after.captured !== null)}${mate ? '#' : check ? '+' : ''}`;
}

function moveText(position: ChessPosition, move: ChessMove, captures: boolean): string {
  const { from, to, promotion } = move;
  const piece = position.board[from]?.toUpperCase() ?? '';
  const target = `${captures ? 'x' : ''}${squareName(to)}`;
  if (piece === 'K' && Math.abs(fileOf(to) - fileOf(from)) === 2)
    return fileOf(to) > fileOf(from) ? 'O-O' : 'O-O-O';
  if (piece === 'P')
    return `${captures ? fileName(from) : ''}${target}${promotion ? `=${promotion.toUpperCase()}` : ''}`;
  return `${piece}${startText(position, move)}${target}`;
}

/** Returns the part of a move that identifies the piece if others of its kind could go to the same square. */
function startText(position: ChessPosition, { from, to }: ChessMove): string {
  const rivals = legalChessMoves(position)
    .filter(
      other => other.to === to && other.from !== from && position.board[other.from] === position.board[from],
    )
    .map(other => other.from);
  if (rivals.length === 0) return '';
  if (!rivals.some(rival => fileOf(rival) === fileOf(from))) return fileName(from);
  if (!rivals.some(rival => rankOf(rival) === rankOf(from))) return `${rankOf(from) + 1}`;
  return squareName(from);
}

/** Reads the position of a FEN record, and its two move counters. */
export function readFen(
  text: string,
): ChessPosition & { readonly halfmove: number; readonly fullmove: number } {
  const [placement = '', side, castling = '-', ep = '-', halfmove = '0', fullmove = '1'] = text.split(' ');
  return {
    board: readPlacement(placement),
    side: side === 'b' ? 1 : 0,
    castling: castling === '-' ? '' : castling,
    ep: ep === '-' ? null : squareNamed(ep),
    halfmove: Number(halfmove),
    fullmove: Number(fullmove),
  };
}

/** The ranks come from 8 down to 1. A digit stands for that many empty squares. */
function readPlacement(placement: string): ChessBoard {
  return placement
    .split('/')
    .reverse()
    .flatMap(rank => [...rank])
    .flatMap(
      letter => CHESS_PIECES.find(piece => piece === letter) ?? new Array<null>(Number(letter)).fill(null),
    );
}
