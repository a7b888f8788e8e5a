/*
 * Checks the chess rules from positions given as FEN text, at two levels. The line counts call the
 * move generator and the move player directly, so they cover positions alone. The other tests
 * mostly send short move strings through `play` and then compare the notation, the result, the
 * counters or the error that comes back. Position keys are compared without playing a move.
 */
import { describe, expect, test } from 'vitest';
import { squareNamed } from './chessBoard.ts';
import { type ChessPosition, legalChessMoves, playChessMove } from './chessMoves.ts';
import {
  applyChessMove,
  CHESS_START_FEN,
  type ChessState,
  chessEngine,
  chessMovesFrom,
  chessPositionKey,
  parseFen,
} from './chessRules.ts';

/** Counts the possible sequences of this many moves ("perft"). */
function countLines(position: ChessPosition, moves: number): number {
  const legal = legalChessMoves(position);
  // The last move is counted, not played, which saves a whole level of positions. `moves` has to
  // start at 1 or more, because a count of 0 would step past this stop.
  if (moves === 1) return legal.length;
  // A position without legal moves adds 0, so a line that ends early in mate or stalemate is not
  // counted.
  return legal.reduce((sum, move) => sum + countLines(playChessMove(position, move).position, moves - 1), 0);
}

/** Plays moves written as start and destination, such as "e2e4 e7e8q". */
function play(state: ChessState, moves: string): ChessState {
  // Each move is applied to the state left by the one before, with the side to move as the seat.
  return moves.split(' ').reduce((before, text) => {
    const move = { from: squareNamed(text.slice(0, 2)), to: squareNamed(text.slice(2, 4)) };
    // A fifth character is passed on unchecked, so that tests can also send a promotion that is
    // not allowed.
    return applyChessMove(before, before.side, text[4] ? { ...move, promotion: text[4] } : move);
  }, state);
}

// Chess programs agree on these counts. Each position tests several of the difficult rules.
test.each([
  ['the start', CHESS_START_FEN, 4, 197_281],
  ['castling and pins', 'r3k2r/p1ppqpb1/bn2pnp1/3PN3/1p2P3/2N2Q1p/PPPBBPPP/R3K2R w KQkq - 0 1', 3, 97_862],
  ['en passant that exposes the king', '8/2p5/3p4/KP5r/1R3p1k/8/4P1P1/8 w - - 0 1', 5, 674_624],
  ['promotion', 'r3k2r/Pppp1ppp/1b3nbN/nP6/BBP1P3/q4N2/Pp1P2PP/R2Q1RK1 w kq - 0 1', 4, 422_333],
  ['checks and discovered checks', 'rnbq1k1r/pp1Pbppp/2p5/8/2B5/8/PPP1NnPP/RNBQK2R w KQ - 1 8', 4, 2_103_487],
  [
    'an open middle game',
    'r4rk1/1pp1qppp/p1np1n2/2b1p1B1/2B1P1b1/P1NP1N2/1PP1QPPP/R4RK1 w - - 0 10',
    3,
    89_890,
  ],
])('finds every line of play: %s', (_, fen, moves, lines) => {
  expect(countLines(parseFen(fen), moves)).toBe(lines);
});

// In the three-queens case, h4 shares its file with h1 and its rank with e4, so only the full
// square tells it apart. In the last case the knight on e3 is pinned by the rook on e8, which
// leaves a1 as the only start for c2.
test.each([
  ['a pawn move', CHESS_START_FEN, 'e2e4', 'e4'],
  ['a capture by a pawn that promotes', '3r3k/4P3/8/8/8/8/8/K7 w - - 0 1', 'e7d8q', 'exd8=Q+'],
  ['en passant', '7k/8/8/3pP3/8/8/8/K7 w - d6 0 1', 'e5d6', 'exd6'],
  ['castling short', '4k3/8/8/8/8/8/8/4K2R w K - 0 1', 'e1g1', 'O-O'],
  ['castling long past an attacked b1', '1r2k3/8/8/8/8/8/8/R3K3 w Q - 0 1', 'e1c1', 'O-O-O'],
  ['knights told apart by file', '7k/8/8/8/8/5N2/8/KN6 w - - 0 1', 'b1d2', 'Nbd2'],
  ['knights told apart by rank', '7k/8/8/1N6/8/8/8/KN6 w - - 0 1', 'b1a3', 'N1a3'],
  ['queens told apart by square', '8/8/k7/8/4Q2Q/8/8/K6Q w - - 0 1', 'h4e1', 'Qh4e1'],
  ['a pinned rival does not count', '4r2k/8/8/8/8/4N3/8/N3K3 w - - 0 1', 'a1c2', 'Nc2'],
])('writes a move in algebraic notation: %s', (_, fen, move, text) => {
  expect(play(parseFen(fen), move).history).toEqual([text]);
});

describe('the end of the game', () => {
  // These four moves bring both knights home with white to move again. The start counts as the
  // first occurrence, so one round makes two and two rounds make three.
  const knightsOut = 'g1f3 g8f6 f3g1 f6g8';
  const draw = (reason: string) => ({ kind: 'draw', reason });
  // Several rows depend on the order of the checks: a mate on the hundredth quiet move still wins,
  // because missing legal moves are looked at before the counter.
  test.each([
    ['mate', CHESS_START_FEN, 'f2f3 e7e5 g2g4 d8h4', { kind: 'win', winner: 1, reason: 'checkmate' }],
    ['no move without check', '7k/8/8/6Q1/8/8/8/K7 w - - 0 1', 'g5g6', draw('stalemate')],
    ['the last pawn taken', '7k/8/8/8/8/8/1p6/K7 w - - 0 1', 'a1b2', draw('insufficient material')],
    [
      'bishops on squares of one colour',
      '5b1k/8/8/8/8/8/1p6/K1B5 w - - 0 1',
      'c1b2',
      draw('insufficient material'),
    ],
    ['bishops on both colours', '2b4k/8/8/8/8/8/1p6/K1B5 w - - 0 1', 'c1b2', null],
    ['two knights', '7k/8/8/8/8/8/1p6/K2N1N2 w - - 0 1', 'd1b2', null],
    ['100 quiet moves', '7k/8/8/8/8/8/8/K6R w - - 99 80', 'h1g1', draw('fifty-move rule')],
    [
      'mate on the hundredth',
      '7k/8/6K1/8/8/8/8/R7 w - - 99 80',
      'a1a8',
      { kind: 'win', winner: 0, reason: 'checkmate' },
    ],
    ['a capture on the hundredth', '7k/8/8/8/8/8/p7/R5K1 w - - 99 80', 'a1a2', null],
    ['a position seen twice', CHESS_START_FEN, `${knightsOut} g1f3`, null],
    [
      'a position seen three times',
      CHESS_START_FEN,
      `${knightsOut} ${knightsOut}`,
      draw('threefold repetition'),
    ],
  ])('%s', (_, fen, moves, result) => {
    const state = play(parseFen(fen), moves);
    expect(chessEngine.result(state)).toEqual(result);
    // A finished game has no side to move and offers no moves, while an unfinished one must have
    // both.
    expect(chessEngine.turn(state) === null).toBe(result !== null);
    expect(chessEngine.legalMoves(state).length === 0).toBe(result !== null);
  });
});

test('en passant removes the captured pawn and resets the draw counters', () => {
  // The step d7d5 skips d6, so the pawn on e5 may go to d6 while its victim stands on d5.
  const state = play(parseFen(CHESS_START_FEN), 'e2e4 g8f6 e4e5 d7d5 e5d6');
  expect(state.board[squareNamed('d5')]).toBeNull();
  // The full move number starts at 1 and rises after each of black's two moves, which gives 3.
  expect(state).toMatchObject({ captured: [['p'], []], halfmove: 0, fullmove: 3 });
  // The capture drops the earlier keys, leaving the new position with one occurrence.
  expect(Object.values(state.seen)).toEqual([1]);
});

test('the double step of a pawn only changes the position key if en passant is possible', () => {
  const key = (fen: string) => chessPositionKey(parseFen(fen));
  expect(key('7k/8/8/8/4P3/8/8/K7 b - e3 0 1')).toBe(key('7k/8/8/8/4P3/8/8/K7 b - - 0 1'));
  // The black pawn on d4 can take on e3, so the key ends in 20, the index of e3, instead of a
  // dash.
  expect(key('7k/8/8/8/3pP3/8/8/K7 b - e3 0 1')).not.toBe(key('7k/8/8/8/3pP3/8/8/K7 b - - 0 1'));
});

test('refuses a promotion without a chosen piece or before the last rank, and castling through an attack', () => {
  const promoting = parseFen('7k/4P3/8/8/8/8/8/K7 w - - 0 1');
  expect(chessMovesFrom(promoting, squareNamed('e7')).map(move => move.promotion)).toEqual([
    'q',
    'r',
    'b',
    'n',
  ]);
  expect(() => play(promoting, 'e7e8')).toThrow('Illegal move: {"from":52,"to":60}');
  expect(() => play(promoting, 'e7e8k')).toThrow('Illegal move: ');
  // The move e2e4 exists only without a promotion, so the added letter stops it from matching.
  expect(() => play(parseFen(CHESS_START_FEN), 'e2e4q')).toThrow('Illegal move: ');
  // The rook on f8 attacks f1, which the king would have to cross.
  expect(() => play(parseFen('4kr2/8/8/8/8/8/8/4K2R w K - 0 1'), 'e1g1')).toThrow('Illegal move: ');
});
