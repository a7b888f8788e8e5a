/*
 * Tests the board views through the interface that the room uses: sync a game, then hover, click
 * or choose, and look at the returned move and the marks. `open` builds a view for a position and
 * a seat. Most steps use `choose` with a part of the board, and the first test also sends rays,
 * which checks that squares lie where they are drawn. The views don't play the returned moves
 * themselves, so a test can select the same piece again afterwards.
 */
import { Ray, Vector3 } from 'three';
import { beforeEach, expect, test, vi } from 'vitest';
import type { GameId } from '#contract/places/tableGames.ts';
import { backgammonEngine } from '#rules/tablegames/backgammon/backgammonRules.ts';
import { squareNamed } from '#rules/tablegames/chess/chessBoard.ts';
import { parseFen } from '#rules/tablegames/chess/chessRules.ts';
import { draughtsEngine } from '#rules/tablegames/draughts/draughtsRules.ts';
import type { DraughtsBoard } from '#rules/tablegames/draughts/draughtsTurns.ts';
import type { GameInPlay } from '#rules/tablegames/gameInPlay.ts';
import { servePaintableCanvases } from '../themes/testing/paintableCanvases.ts';
import type { BoardPick } from './board/play.ts';
import { boardViewFor } from './boardViewFor.ts';

beforeEach(() => {
  servePaintableCanvases();
  // The callback is never run, so no animation frame changes anything during a test.
  vi.stubGlobal('requestAnimationFrame', () => 0);
  vi.stubGlobal('cancelAnimationFrame', () => undefined);
});

const start = { seed: 7, players: 2 };

/**
 * `seat` is the player who looks at the board, or null for a spectator.
 */
function open(view: GameInPlay, seat: number | null = 0) {
  const board = boardViewFor(view.game);
  if (!board) throw new Error('no board');
  board.sync(view, seat);
  return {
    board,
    /** A click from straight above. */
    down: (x: number, z: number) => new Ray(new Vector3(x, 3, z), new Vector3(0, -1, 0)),
    marksOf: (pick: BoardPick) => [...(board.marks().get(pick) ?? [])],
  };
}

const chess = (fen: string): GameInPlay => ({ game: 'chess', state: parseFen(fen) });
const at = squareNamed;

test('one click selects a piece, and the next one moves it', () => {
  const { board, down, marksOf } = open(chess('4k3/8/8/8/8/5p2/4P3/4K3 w - - 0 1'));
  // e2 is to the right of the middle, in the second row from player 0's side.
  const pawn = down(0.085, 0.425);
  // Column 4 and row 6 give x = 0.5 × 0.17 = 0.085 and z = 2.5 × 0.17 = 0.425.
  expect(board.hover(pawn)).toBe(true);
  // This ray lands on the line between e4 and e5. Both are empty and nothing is selected yet.
  expect(board.hover(down(0.085, 0))).toBe(false);
  expect(board.click(pawn)).toBeNull();
  expect(marksOf(at('f3'))).toEqual(['capture']);
  expect(marksOf(at('e4'))).toEqual(['goal']);
  // The pawn is still selected from the click, so this second pick completes the move and clears
  // the selection.
  expect(board.choose(at('f3'))).toEqual({ from: at('e2'), to: at('f3') });
  expect(marksOf(at('f3'))).toEqual([]);
});

test('spectators and players who wait for their turn cannot select anything', () => {
  const position = chess('4k3/8/8/8/8/8/4P3/4K3 w - - 0 1');
  // It is player 0's turn, so null is a spectator and 1 is the waiting player.
  for (const seat of [null, 1]) {
    const { board, marksOf } = open(position, seat);
    expect(board.choose(at('e2'))).toBeNull();
    expect(marksOf(at('e2'))).toEqual([]);
  }
});

test('asks what a pawn becomes when it reaches the last rank', () => {
  const { board, marksOf } = open(chess('4k3/1P6/8/8/8/8/8/4K3 w - - 0 1'));
  const reachLastRank = () => {
    board.choose(at('b7'));
    return board.choose(at('b8'));
  };
  // Reaching b8 gives no move yet, because four moves end there and differ only in the promotion.
  expect(reachLastRank()).toBeNull();
  expect(marksOf('n')).toEqual(['choice']);
  expect(board.choose('n')).toEqual({ from: at('b7'), to: at('b8'), promotion: 'n' });
  reachLastRank();
  // Any pick that is not one of the offered pieces cancels the promotion, and the pawn is not
  // selected again.
  expect(board.choose(at('b7'))).toBeNull();
  expect(marksOf(at('b7'))).toEqual([]);
});

test('in draughts, a click on a square shared by several captures selects that step, and a click on an end square plays the move', () => {
  // The piece on 58 can capture a man on its way to 44, and then another one on its way to 26 or 30.
  const board: DraughtsBoard = Array.from({ length: 64 }, (_, square) =>
    square === 58 ? 1 : [51, 35, 37].includes(square) ? 3 : 0,
  );
  const view: GameInPlay = { game: 'draughts', state: { ...draughtsEngine.init(start), board } };
  const { board: shown, marksOf } = open(view);
  shown.choose(58);
  expect(marksOf(44)).toEqual(['stop']);
  expect(shown.choose(44)).toBeNull();
  // Both paths go through 44, so that click only advances the selection by one step. 58 and 44 are
  // then both marked as selected.
  expect([44, 26, 30].map(marksOf)).toEqual([['selected'], ['goal'], ['goal']]);
  expect(shown.choose(30)).toEqual({ path: [58, 44, 30] });
  shown.choose(58);
  // 26 is not the next step from 58, but it is the end of one path, so the whole capture is played
  // at once.
  expect(shown.choose(26)).toEqual({ path: [58, 44, 26] });
});

test('in backgammon, a player with checkers on the bar can only select the bar', () => {
  const state = backgammonEngine.init(start);
  const { board, marksOf } = open({ game: 'backgammon', state });
  expect(board.choose('bar')).toBeNull();
  expect(marksOf('bar')).toEqual([]);
  // `with` returns a copy of the points, so the starting state is not changed. Point 23 has a
  // checker of player 0, which could be picked if the bar were empty.
  const hit = { ...state, bar: [1, 0], points: state.points.with(23, 1) };
  board.sync({ game: 'backgammon', state: hit }, 0);
  board.choose(23);
  expect(marksOf(23)).toEqual([]);
  board.choose('bar');
  expect(marksOf('bar')).toEqual(['selected']);
});

test('games with tiles have no 3D board', () => {
  expect((['okey', 'okey101'] satisfies GameId[]).map(boardViewFor)).toEqual([null, null]);
});
