import type { BackgammonMove, PlayerIndex } from '#contract/places/tableGames.ts';

export type BackgammonBoard = {
  /** 24 counts. Positive for player 0's checkers, negative for player 1's. */
  readonly points: readonly number[];
  /** Number of each player's checkers that were hit and have to enter again. */
  readonly bar: readonly number[];
  /** Number of each player's checkers that were borne off. */
  readonly off: readonly number[];
};

/** A move of one checker, the die it uses, and how many dice the turn can use in total if it starts like this. */
type BackgammonPlay = {
  readonly move: BackgammonMove;
  readonly die: number;
  readonly diceUsed: number;
};

export const CHECKERS = 15;

/** The distance that a checker on the bar has to go: one step more than from the farthest point. */
const BAR_DISTANCE = 25;
const HOME_DISTANCE = 6;

/** Returns how many steps a checker still has to go until it is borne off. Player 0 moves down the points, player 1 up. */
const getDistance = (player: PlayerIndex, point: number): number => (player === 0 ? point + 1 : 24 - point);

const getPoint = (player: PlayerIndex, distance: number): number =>
  player === 0 ? distance - 1 : 24 - distance;

export const isInHomeOf = (player: PlayerIndex, point: number): boolean =>
  getDistance(player, point) <= HOME_DISTANCE;

export const countCheckers = ({ points }: BackgammonBoard, player: PlayerIndex, point: number): number =>
  Math.max(0, (points[point] ?? 0) * (player === 0 ? 1 : -1));

export const hasAllOff = ({ off }: BackgammonBoard, player: PlayerIndex): boolean => off[player] === CHECKERS;

const isOnBar = ({ bar }: BackgammonBoard, player: PlayerIndex): boolean => (bar[player] ?? 0) > 0;

/** Returns all moves of a single checker that this die allows. */
function dieMoves(board: BackgammonBoard, player: PlayerIndex, die: number): readonly BackgammonMove[] {
  const isOpen = (point: number) => countCheckers(board, 1 - player, point) < 2;
  if (isOnBar(board, player)) {
    const entry = getPoint(player, BAR_DISTANCE - die);
    return isOpen(entry) ? [{ from: 'bar', to: entry }] : [];
  }
  const starts = board.points.flatMap((_, point) => (countCheckers(board, player, point) > 0 ? [point] : []));
  const farthest = Math.max(...starts.map(point => getDistance(player, point)));
  return starts.flatMap((from): BackgammonMove[] => {
    const distance = getDistance(player, from);
    if (distance > die) {
      const to = getPoint(player, distance - die);
      return isOpen(to) ? [{ from, to }] : [];
    }
    // A die that is larger than needed only works for the checker that is farthest away.
    const canBearOff = farthest <= HOME_DISTANCE && (distance === die || distance === farthest);
    return canBearOff ? [{ from, to: 'off' }] : [];
  });
}

/**
 * Returns the board after one checker has moved. If it lands on a single opposing checker, that checker goes to the bar.
 */
export function moveChecker(
  board: BackgammonBoard,
  player: PlayerIndex,
  { from, to }: BackgammonMove,
): BackgammonBoard {
  const points = board.points.slice();
  const bar = board.bar.slice();
  const off = board.off.slice();
  const add = (counts: number[], index: number, change: number) => {
    counts[index] = (counts[index] ?? 0) + change;
  };
  const own = player === 0 ? 1 : -1;

  if (from === 'bar') add(bar, player, -1);
  else add(points, from, -own);
  if (to === 'off') {
    add(off, player, 1);
  } else if (countCheckers(board, 1 - player, to) === 1) {
    add(bar, 1 - player, 1);
    points[to] = own;
  } else {
    add(points, to, own);
  }
  return { points, bar, off };
}

/** True if the player can move a checker with at least one of the dice. */
export const canUseAny = (board: BackgammonBoard, player: PlayerIndex, dice: readonly number[]): boolean =>
  dice.some(die => dieMoves(board, player, die).length > 0);

export const withoutDie = (dice: readonly number[], die: number): readonly number[] =>
  dice.toSpliced(dice.indexOf(die), 1);

function maxDiceUsable(board: BackgammonBoard, player: PlayerIndex, dice: readonly number[]): number {
  if (hasAllOff(board, player)) return 0;
  let most = 0;
  for (const die of new Set(dice)) {
    const rest = withoutDie(dice, die);
    for (const move of dieMoves(board, player, die)) {
      most = Math.max(most, 1 + maxDiceUsable(moveChecker(board, player, move), player, rest));
      if (most === dice.length) return most;
    }
  }
  return most;
}

/** Returns the legal plays. A turn must use as many dice as possible, and the larger one if it can only use one. */
export function legalPlays(
  board: BackgammonBoard,
  player: PlayerIndex,
  dice: readonly number[],
): readonly BackgammonPlay[] {
  const plays = [...new Set(dice)].flatMap(die =>
    dieMoves(board, player, die).map(move => {
      const after = moveChecker(board, player, move);
      return { move, die, diceUsed: 1 + maxDiceUsable(after, player, withoutDie(dice, die)) };
    }),
  );
  const most = Math.max(...plays.map(({ diceUsed }) => diceUsed));
  const fullest = plays.filter(({ diceUsed }) => diceUsed === most);
  const largest = Math.max(...fullest.map(({ die }) => die));
  return most === 1 ? fullest.filter(({ die }) => die === largest) : fullest;
}
