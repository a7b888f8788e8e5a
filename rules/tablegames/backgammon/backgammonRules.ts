import type { BackgammonMove, GameResult, PlayerIndex } from '#contract/places/tableGames.ts';
import type { GameEngine } from '../gameEngine.ts';
import { illegalStep, moveFields, requireTurn } from '../illegalMove.ts';
import { rollDice } from '../seededRandom.ts';
import {
  type BackgammonBoard,
  CHECKERS,
  canUseAny,
  countCheckers,
  hasAllOff,
  isInHomeOf,
  legalPlays,
  moveChecker,
  withoutDie,
} from './backgammonMoves.ts';

export type BackgammonState = BackgammonBoard & {
  readonly turn: PlayerIndex | null;
  /** The dice that are left to play in this turn. */
  readonly dice: readonly number[];
  /** The dice as they were rolled: two, or four with the same value for a double. */
  readonly roll: readonly number[];
  /** Number of rolls since the game started. */
  readonly rolls: number;
  readonly seed: number;
  /** Turns that were skipped since the last move, because no die could be used. */
  readonly passed: readonly { readonly seat: PlayerIndex; readonly dice: readonly number[] }[];
};

/** Stops the search for a usable roll if both players are shut out, whatever they roll. */
const MAX_ROLLS_IN_A_ROW = 64;

function startState(seed: number): BackgammonState {
  const points = new Array<number>(24).fill(0);
  // Both players start the same way, as seen from their own side.
  for (const [point, count] of [
    [23, 2],
    [12, 5],
    [7, 3],
    [5, 5],
  ] as const) {
    points[point] = count;
    points[23 - point] = -count;
  }
  const board = { points, bar: [0, 0], off: [0, 0] };
  return rollUntilMovable({ ...board, turn: 0, dice: [], roll: [], rolls: 0, seed, passed: [] }, 0);
}

/** Rolls for the player. If they can't move, rolls for each player in turn until one of them can. */
function rollUntilMovable(state: BackgammonState, seat: PlayerIndex): BackgammonState {
  const passed: BackgammonState['passed'][number][] = [];
  let player = seat;
  let rolls = state.rolls;
  for (;;) {
    const dice = rollDice(state.seed, rolls);
    rolls += 1;
    const canMove = canUseAny(state, player, dice);
    if (!canMove) passed.push({ seat: player, dice });
    if (canMove || passed.length === MAX_ROLLS_IN_A_ROW) {
      return { ...state, turn: player, dice, roll: dice, rolls, passed };
    }
    player = 1 - player;
  }
}

const getPlays = (state: BackgammonState) =>
  state.turn === null ? [] : legalPlays(state, state.turn, state.dice);

function legalMoves(state: BackgammonState): readonly BackgammonMove[] {
  const moves = getPlays(state).map(({ move }) => move);
  return moves.filter(
    (move, i) => moves.findIndex(({ from, to }) => from === move.from && to === move.to) === i,
  );
}

/** Returns the legal moves that start on a point or on the bar. */
export const backgammonMovesFrom = (
  state: BackgammonState,
  from: number | 'bar',
): readonly BackgammonMove[] => legalMoves(state).filter(move => move.from === from);

function applyBackgammonMove(state: BackgammonState, seat: PlayerIndex, move: unknown): BackgammonState {
  requireTurn(state.turn, seat);
  const { from, to } = moveFields(move);
  // If two dice could bear the checker off, the smaller one is used.
  const [play] = getPlays(state)
    .filter(legal => legal.move.from === from && legal.move.to === to)
    .sort((a, b) => a.die - b.die);
  if (!play) throw illegalStep(moveFields(move));

  const board = moveChecker(state, seat, play.move);
  const dice = withoutDie(state.dice, play.die);
  const played = { ...state, ...board, dice, passed: [] };
  if (hasAllOff(board, seat)) return { ...played, turn: null, dice: [] };
  return canUseAny(board, seat, dice) ? played : rollUntilMovable(played, 1 - seat);
}

/** The first player to bear off all checkers wins. The win counts for more if the other player has borne off none. */
function settleBackgammonResult(state: BackgammonState): GameResult | null {
  const winner = state.off.indexOf(CHECKERS);
  if (winner < 0) return null;
  const loser = 1 - winner;
  const isFarBehind =
    (state.bar[loser] ?? 0) > 0 ||
    state.points.some((_, point) => isInHomeOf(winner, point) && countCheckers(state, loser, point) > 0);
  const won = (reason: string): GameResult => ({ kind: 'win', winner, reason });
  if (state.off[loser] !== 0) return won('single game (1 point)');
  return won(isFarBehind ? 'backgammon (3 points)' : 'gammon (2 points)');
}

/** Backgammon. Player 0 moves down the points, player 1 up. Each move is one checker with one die. */
export const backgammonEngine: GameEngine<BackgammonState> = {
  id: 'backgammon',
  title: 'Backgammon',
  playerCounts: [2],
  init: ({ seed }) => startState(seed),
  turn: state => state.turn,
  legalMoves,
  apply: applyBackgammonMove,
  result: settleBackgammonResult,
  view: state => state,
  timeoutMove: state => legalMoves(state)[0] ?? null,
};
