import type { ChessMove, GameResult, PlayerIndex } from '#contract/places/tableGames.ts';
import type { GameEngine } from '../gameEngine.ts';
import { illegalStep, moveFields, requireTurn } from '../illegalMove.ts';
import { type ChessPiece, fileOf, rankOf } from './chessBoard.ts';
import { type ChessPosition, isInCheck, legalChessMoves, playChessMove } from './chessMoves.ts';
import { readFen, toSan } from './chessNotation.ts';

/** A game of chess: the position, and everything else that the draw rules, the board and the list of moves need. */
export type ChessState = ChessPosition & {
  /** Number of moves by either side since the last capture or pawn move. */
  readonly halfmove: number;
  /** The number of the current move. It increases after black has moved. */
  readonly fullmove: number;
  readonly lastMove: ChessMove | null;
  /** The pieces that white has captured, and those that black has captured. */
  readonly captured: readonly [readonly ChessPiece[], readonly ChessPiece[]];
  /** All moves of the game, in algebraic notation. */
  readonly history: readonly string[];
  /** Key of a position → how often it has occurred since the last capture or pawn move. */
  readonly seen: Readonly<Record<string, number>>;
  /** True if the side to move is in check. */
  readonly check: boolean;
  readonly result: GameResult | null;
};

export const CHESS_START_FEN = 'rnbqkbnr/pppppppp/8/8/8/8/PPPPPPPP/RNBQKBNR w KQkq - 0 1';

/** Starts a game from the position of a FEN record. */
export function parseFen(text: string): ChessState {
  const position = readFen(text);
  return withResult({
    ...position,
    lastMove: null,
    captured: [[], []],
    history: [],
    seen: { [chessPositionKey(position)]: 1 },
    check: false,
    result: null,
  });
}

/** Returns a key for the repetition rule. Positions with the same key count as the same position. */
export function chessPositionKey(position: ChessPosition): string {
  const { board, side, castling, ep } = position;
  const canTakeEnPassant =
    ep !== null &&
    legalChessMoves(position).some(({ from, to }) => to === ep && board[from]?.toUpperCase() === 'P');
  return `${board.map(piece => piece ?? '.').join('')}${side}${castling}${canTakeEnPassant ? ep : '-'}`;
}

const chessTurn = (state: ChessState): PlayerIndex | null => (state.result ? null : state.side);

const legalMoves = (state: ChessState): readonly ChessMove[] => (state.result ? [] : legalChessMoves(state));

export const chessMovesFrom = (state: ChessState, square: number): readonly ChessMove[] =>
  legalMoves(state).filter(({ from }) => from === square);

export function applyChessMove(state: ChessState, seat: PlayerIndex, move: unknown): ChessState {
  requireTurn(chessTurn(state), seat);
  const { from, to, promotion = null } = moveFields(move);
  const legal = legalChessMoves(state).find(
    other => other.from === from && other.to === to && (other.promotion ?? null) === promotion,
  );
  if (!legal) throw illegalStep(moveFields(move));

  const { position, captured } = playChessMove(state, legal);
  const isIrreversible = captured !== null || state.board[legal.from]?.toUpperCase() === 'P';
  const seen = isIrreversible ? {} : state.seen;
  const key = chessPositionKey(position);
  const [byWhite, byBlack] = state.captured;
  const taken = captured ? [captured] : [];
  return withResult({
    ...state,
    ...position,
    halfmove: isIrreversible ? 0 : state.halfmove + 1,
    fullmove: state.fullmove + state.side,
    lastMove: legal,
    captured: state.side === 0 ? [[...byWhite, ...taken], byBlack] : [byWhite, [...byBlack, ...taken]],
    history: [...state.history, toSan(state, legal)],
    seen: { ...seen, [key]: (seen[key] ?? 0) + 1 },
  });
}

/** Returns the state with `check` and `result` filled in. */
function withResult(state: ChessState): ChessState {
  const check = isInCheck(state);
  return { ...state, check, result: getResult(state, check) };
}

function getResult(state: ChessState, check: boolean): GameResult | null {
  const draw = (reason: string): GameResult => ({ kind: 'draw', reason });
  if (legalChessMoves(state).length === 0) {
    return check ? { kind: 'win', winner: 1 - state.side, reason: 'checkmate' } : draw('stalemate');
  }
  if (!canAnyoneMate(state)) return draw('insufficient material');
  if (state.halfmove >= 100) return draw('fifty-move rule');
  if ((state.seen[chessPositionKey(state)] ?? 0) >= 3) return draw('threefold repetition');
  return null;
}

/**
 * False if only the kings are left, with a single knight or bishop, or with bishops that are all on squares of one colour.
 */
function canAnyoneMate({ board }: ChessPosition): boolean {
  const officers = board.flatMap((piece, square) =>
    piece && piece.toUpperCase() !== 'K'
      ? [{ kind: piece.toUpperCase(), shade: (fileOf(square) + rankOf(square)) % 2 }]
      : [],
  );
  if (officers.some(({ kind }) => kind === 'P' || kind === 'R' || kind === 'Q')) return true;
  const areBishopsOfOneShade = officers.every(
    ({ kind, shade }) => kind === 'B' && shade === officers[0]?.shade,
  );
  return officers.length > 1 && !areBishopsOfOneShade;
}

/** Chess: player 0 is white, player 1 black. */
export const chessEngine: GameEngine<ChessState> = {
  id: 'chess',
  title: 'Chess',
  playerCounts: [2],
  init: () => parseFen(CHESS_START_FEN),
  turn: chessTurn,
  legalMoves,
  apply: applyChessMove,
  result: state => state.result,
  view: state => state,
  timeoutMove: () => null,
};
