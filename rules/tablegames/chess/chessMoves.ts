import type { ChessMove } from '#contract/places/tableGames.ts';
import type { Ray } from '../squareGrid.ts';
import {
  bishopRays,
  type ChessBoard,
  type ChessPiece,
  type ChessSide,
  kingSquares,
  knightSquares,
  pawnCaptures,
  queenRays,
  rankOf,
  rookRays,
  squareNamed,
} from './chessBoard.ts';

export type ChessPosition = {
  readonly board: ChessBoard;
  /** The side to move. */
  readonly side: ChessSide;
  /** The castling rights that are left: letters of "KQkq", in that order. */
  readonly castling: string;
  /** The square that a pawn has just skipped with its double step. It can be captured there en passant. */
  readonly ep: number | null;
};

const PAWNS = [
  { forward: 8, startRank: 1, lastRank: 7 },
  { forward: -8, startRank: 6, lastRank: 0 },
] as const;

const PROMOTIONS = ['q', 'r', 'b', 'n'] as const;

const PIECES = [
  { p: 'P', n: 'N', b: 'B', r: 'R', q: 'Q', k: 'K' },
  { p: 'p', n: 'n', b: 'b', r: 'r', q: 'q', k: 'k' },
] as const;

const castle = (
  right: string,
  king: string,
  kingTo: string,
  rook: string,
  rookTo: string,
  between: string,
) => ({
  right,
  king: squareNamed(king),
  kingTo: squareNamed(kingTo),
  rook: squareNamed(rook),
  rookTo: squareNamed(rookTo),
  between: between.split(' ').map(squareNamed),
});

const CASTLES = [
  [castle('K', 'e1', 'g1', 'h1', 'f1', 'f1 g1'), castle('Q', 'e1', 'c1', 'a1', 'd1', 'b1 c1 d1')],
  [castle('k', 'e8', 'g8', 'h8', 'f8', 'f8 g8'), castle('q', 'e8', 'c8', 'a8', 'd8', 'b8 c8 d8')],
] as const;

const ALL_CASTLES = CASTLES.flat();

const otherSide = (side: ChessSide): ChessSide => (side === 0 ? 1 : 0);

/** White pieces are upper case letters, which sort before lower case ones. */
const getSide = (piece: ChessPiece): ChessSide => (piece < 'a' ? 0 : 1);

/** True if a piece of that colour could capture on the square. */
function isSquareAttacked(board: ChessBoard, square: number, byWhite: boolean): boolean {
  const attacker = byWhite ? PIECES[0] : PIECES[1];
  return (
    // A pawn attacks this square if a pawn of the other colour could capture it from here.
    isOnAny(board, pawnCaptures[byWhite ? 1 : 0](square), attacker.p) ||
    isOnAny(board, knightSquares(square), attacker.n) ||
    isOnAny(board, kingSquares(square), attacker.k) ||
    isFirstOnRay(board, rookRays(square), attacker.r, attacker.q) ||
    isFirstOnRay(board, bishopRays(square), attacker.b, attacker.q)
  );
}

function isOnAny(board: ChessBoard, squares: readonly number[], piece: ChessPiece): boolean {
  for (const square of squares) if (board[square] === piece) return true;
  return false;
}

function isFirstOnRay(
  board: ChessBoard,
  rays: readonly Ray[],
  slider: ChessPiece,
  queen: ChessPiece,
): boolean {
  for (const ray of rays) {
    for (const square of ray) {
      const piece = board[square];
      if (piece === slider || piece === queen) return true;
      if (piece) break;
    }
  }
  return false;
}

/** True if the side to move is in check. */
export function isInCheck({ board, side }: ChessPosition): boolean {
  return isSquareAttacked(board, board.indexOf(PIECES[side].k), side === 1);
}

/** Returns all pseudo-legal moves, including those that leave the player's own king in check. */
function generateChessMoves(position: ChessPosition): readonly ChessMove[] {
  const { board, side } = position;
  const moves: ChessMove[] = [];
  for (let from = 0; from < 64; from++) {
    const piece = board[from];
    if (!piece || getSide(piece) !== side) continue;
    switch (piece) {
      case 'P':
      case 'p':
        addPawnMoves(moves, position, from);
        break;
      case 'N':
      case 'n':
        addSteps(moves, position, from, knightSquares(from));
        break;
      case 'B':
      case 'b':
        addSlides(moves, position, from, bishopRays(from));
        break;
      case 'R':
      case 'r':
        addSlides(moves, position, from, rookRays(from));
        break;
      case 'Q':
      case 'q':
        addSlides(moves, position, from, queenRays(from));
        break;
      case 'K':
      case 'k':
        addSteps(moves, position, from, kingSquares(from));
        addCastling(moves, position, from);
    }
  }
  return moves;
}

function addSteps(
  moves: ChessMove[],
  { board, side }: ChessPosition,
  from: number,
  squares: readonly number[],
): void {
  for (const to of squares) {
    const met = board[to];
    if (!met || getSide(met) !== side) moves.push({ from, to });
  }
}

/** Adds the moves along each line, up to the first piece. An enemy piece can be captured. */
function addSlides(
  moves: ChessMove[],
  { board, side }: ChessPosition,
  from: number,
  rays: readonly Ray[],
): void {
  for (const ray of rays) {
    for (const to of ray) {
      const met = board[to];
      if (!met || getSide(met) !== side) moves.push({ from, to });
      if (met) break;
    }
  }
}

function addPawnMoves(moves: ChessMove[], { board, side, ep }: ChessPosition, from: number): void {
  const { forward, startRank } = PAWNS[side];
  const ahead = from + forward;
  if (board[ahead] === null) {
    addPawnMove(moves, side, from, ahead);
    const twoAhead = ahead + forward;
    if (rankOf(from) === startRank && board[twoAhead] === null) moves.push({ from, to: twoAhead });
  }
  for (const to of pawnCaptures[side](from)) {
    const taken = board[to];
    if (to === ep || (taken && getSide(taken) !== side)) addPawnMove(moves, side, from, to);
  }
}

/** A pawn that reaches the last rank has to become another piece. Each choice is a separate move. */
function addPawnMove(moves: ChessMove[], side: ChessSide, from: number, to: number): void {
  if (rankOf(to) !== PAWNS[side].lastRank) moves.push({ from, to });
  else for (const promotion of PROMOTIONS) moves.push({ from, to, promotion });
}

function addCastling(moves: ChessMove[], { board, side, castling }: ChessPosition, from: number): void {
  for (const { right, king, kingTo, rook, rookTo, between } of CASTLES[side]) {
    if (
      castling.includes(right) &&
      from === king &&
      board[rook] === PIECES[side].r &&
      between.every(square => board[square] === null) &&
      ![king, rookTo, kingTo].some(square => isSquareAttacked(board, square, side === 1))
    ) {
      moves.push({ from, to: kingTo });
    }
  }
}

/** Returns the legal moves: those that don't leave the player's own king in check. */
export function legalChessMoves(position: ChessPosition): readonly ChessMove[] {
  const { board, side, ep } = position;
  const king = board.indexOf(PIECES[side].k);
  const enemy = PIECES[otherSide(side)];
  const pinned = [
    ...pinnedOn(board, rookRays(king), enemy.r, enemy.q),
    ...pinnedOn(board, bishopRays(king), enemy.b, enemy.q),
  ];
  const inCheck = isInCheck(position);
  return generateChessMoves(position).filter(move => {
    // Only these moves can leave the king in check. En passant can, because it clears two squares of
    // one line at the same time.
    const mayExposeKing = inCheck || move.from === king || move.to === ep || pinned.includes(move.from);
    if (!mayExposeKing) return true;
    const after = playChessMove(position, move).position.board;
    return !isSquareAttacked(after, after.indexOf(PIECES[side].k), side === 1);
  });
}

/** Returns the squares of pinned pieces: each is the only piece between the king and an attacker on these lines. */
function pinnedOn(
  board: ChessBoard,
  rays: readonly Ray[],
  slider: ChessPiece,
  queen: ChessPiece,
): readonly number[] {
  const pinned: number[] = [];
  for (const ray of rays) {
    let shield: number | null = null;
    for (const square of ray) {
      const piece = board[square];
      if (!piece) continue;
      if (shield !== null) {
        if (piece === slider || piece === queen) pinned.push(shield);
        break;
      }
      shield = square;
    }
  }
  return pinned;
}

/** Returns the position after a move, and the piece that was captured. */
export function playChessMove(
  position: ChessPosition,
  { from, to, promotion }: ChessMove,
): { readonly position: ChessPosition; readonly captured: ChessPiece | null } {
  const { side, ep } = position;
  const board = position.board.slice();
  const piece = board[from] ?? null;
  const isPawn = piece === PIECES[side].p;
  const { forward } = PAWNS[side];

  const takenOn = isPawn && to === ep ? to - forward : to;
  const captured = board[takenOn] ?? null;
  board[takenOn] = null;
  board[from] = null;
  board[to] = promotion ? PIECES[side][promotion] : piece;

  const castled =
    piece === PIECES[side].k && CASTLES[side].find(({ king, kingTo }) => from === king && to === kingTo);
  if (castled) {
    board[castled.rook] = null;
    board[castled.rookTo] = PIECES[side].r;
  }
  return {
    position: {
      board,
      side: otherSide(side),
      castling: castlingAfter(position.castling, from, to),
      ep: isPawn && to === from + 2 * forward ? from + forward : null,
    },
    captured,
  };
}

/** A castling right is lost when its king or its rook moves, or when that rook is captured. */
function castlingAfter(castling: string, from: number, to: number): string {
  let rights = castling;
  for (const { right, king, rook } of ALL_CASTLES) {
    if (from === king || from === rook || to === rook) rights = rights.replace(right, '');
  }
  return rights;
}
