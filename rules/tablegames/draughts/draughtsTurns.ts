import type { PlayerIndex } from '#contract/places/tableGames.ts';
import { DIAGONAL_STEPS, getRow, type Ray, raysAlong, STRAIGHT_STEPS, type Step } from '../squareGrid.ts';

/** 0 is an empty square. 1 is a man and 2 a king of player 0, 3 is a man and 4 a king of player 1. */
export type DraughtsPiece = 0 | 1 | 2 | 3 | 4;

/** 64 squares, row by row. Player 0's men move towards row 0, player 1's towards row 7. */
export type DraughtsBoard = readonly DraughtsPiece[];

export type DraughtsTurn = {
  /** The start square, then every square that the piece lands on. */
  readonly path: readonly number[];
  /** The board after the whole turn. */
  readonly board: DraughtsBoard;
  readonly capture: boolean;
  /** True if a man captured or moved forward. After that, no earlier position can recur. */
  readonly man: boolean;
};

/** The rules that differ between the kinds of draughts. */
type TurnRules = {
  readonly steps: readonly Step[];
  /** How far a king can move. It can also jump a piece from this far away, and land this far beyond it. */
  readonly kingReach: number;
  readonly crowningEndsTurn: boolean;
  readonly mustCaptureMost: boolean;
};

/**
 * An unfinished turn: the piece, which may have become a king, its current square, its path, and the pieces it has jumped.
 */
type Progress = {
  readonly piece: DraughtsPiece;
  readonly square: number;
  readonly path: readonly number[];
  readonly jumped: readonly number[];
};

type ProgressCheck = (next: Progress) => boolean;

export const getOwner = (piece: DraughtsPiece): PlayerIndex | null =>
  piece === 0 ? null : piece <= 2 ? 0 : 1;

const isMan = (piece: DraughtsPiece): boolean => piece === 1 || piece === 3;

/** Returns the piece after it has landed on a square. Men become kings on the far row. */
function crownOnLastRow(square: number, piece: DraughtsPiece): DraughtsPiece {
  if (piece === 1 && getRow(square) === 0) return 2;
  if (piece === 3 && getRow(square) === 7) return 4;
  return piece;
}

function emptySquares(board: DraughtsBoard, ray: Ray): Ray {
  const blocked = ray.findIndex(square => board[square] !== 0);
  return blocked < 0 ? ray : ray.slice(0, blocked);
}

/** Returns a function that finds a player's legal turns under the rules of one kind of draughts. */
function turnsUnder({ steps, kingReach, crowningEndsTurn, mustCaptureMost }: TurnRules) {
  const kingRays = raysAlong(steps);
  // Men never go backwards.
  const manRays = [
    raysAlong(steps.filter(([rows]) => rows <= 0)),
    raysAlong(steps.filter(([rows]) => rows >= 0)),
  ] as const;

  const raysFrom = ({ piece, square }: Progress): readonly Ray[] =>
    isMan(piece) ? manRays[piece === 1 ? 0 : 1](square) : kingRays(square);
  const getReach = (piece: DraughtsPiece): number => (isMan(piece) ? 1 : kingReach);

  const advance = ({ piece, path, jumped }: Progress, to: number, over: readonly number[]): Progress => ({
    piece: crownOnLastRow(to, piece),
    square: to,
    path: [...path, to],
    jumped: [...jumped, ...over],
  });

  const getMoves = (board: DraughtsBoard, start: Progress): readonly Progress[] =>
    raysFrom(start)
      .flatMap(ray => emptySquares(board, ray).slice(0, getReach(start.piece)))
      .map(to => advance(start, to, []));

  /** Returns all possible next jumps. Jumped pieces stay on the board, and block others, until the turn ends. */
  const jumpsFrom = (board: DraughtsBoard, now: Progress): readonly Progress[] => {
    const reach = getReach(now.piece);
    const jumps: Progress[] = [];
    // Avoids intermediate arrays, because a search can try a hundred thousand paths.
    for (const ray of raysFrom(now)) {
      const distance = ray.findIndex(square => board[square] !== 0);
      const over = ray[distance];
      if (over === undefined || distance >= reach || now.jumped.includes(over)) continue;
      if (getOwner(board[over] ?? 0) === getOwner(now.piece)) continue;
      for (let i = distance + 1; i <= distance + reach; i += 1) {
        const to = ray[i];
        if (to === undefined || board[to] !== 0) break;
        jumps.push(advance(now, to, [over]));
      }
    }
    return jumps;
  };

  /**
   * Returns a function that counts how many pieces a turn can jump in total from its current point. Thousands of paths can
   * lead over the same pieces to the same square, so each of these states is only searched once.
   */
  const mostJumped = (board: DraughtsBoard) => {
    const known = new Map<number, number>();
    // Cache keys have one bit for each jumped piece. The lower bits are for the square and the piece that jumps.
    const pieces = board.flatMap((piece, square) => (piece === 0 ? [] : [square]));
    const bits = board.map((_, square) => 2 ** (9 + pieces.indexOf(square)));
    const most = (now: Progress): number => {
      const place = now.jumped.reduce((sum, over) => sum + (bits[over] ?? 0), now.square * 8 + now.piece);
      const counted = known.get(place);
      if (counted !== undefined) return counted;
      const count = Math.max(now.jumped.length, ...jumpsFrom(board, now).map(most));
      known.set(place, count);
      return count;
    };
    return most;
  };

  /** Adds all ways to continue jumping until no further jump is possible, or only the longest ones. */
  const addCaptures = (
    found: Progress[],
    board: DraughtsBoard,
    now: Progress,
    isWanted: ProgressCheck,
  ): void => {
    const jumps = jumpsFrom(board, now);
    if (jumps.length === 0 && now.jumped.length > 0) found.push(now);
    for (const next of jumps.filter(isWanted)) {
      if (crowningEndsTurn && next.piece !== now.piece) found.push(next);
      else addCaptures(found, board, next, isWanted);
    }
  };

  const getCaptures = (board: DraughtsBoard, starts: readonly Progress[]): readonly Progress[] => {
    // The piece is taken off the board while it jumps, so that it can pass or end on the square it came from.
    const tries = starts.map(start => {
      const lifted = board.with(start.square, 0);
      return { start, lifted, most: mostJumped(lifted) };
    });
    const record = mustCaptureMost ? Math.max(0, ...tries.map(({ start, most }) => most(start))) : 0;
    const found: Progress[] = [];
    for (const { start, lifted, most } of tries) {
      addCaptures(found, lifted, start, next => !mustCaptureMost || most(next) === record);
    }
    return found;
  };

  return (board: DraughtsBoard, player: PlayerIndex): readonly DraughtsTurn[] => {
    const starts = board.flatMap((piece, square) =>
      getOwner(piece) === player ? [{ piece, square, path: [square], jumped: [] }] : [],
    );
    const captures = getCaptures(board, starts);
    const turns = captures.length > 0 ? captures : starts.flatMap(start => getMoves(board, start));
    return turns.map(turn => finish(board, turn));
  };
}

function finish(board: DraughtsBoard, { piece, square, path, jumped }: Progress): DraughtsTurn {
  const [from = square] = path;
  const after = board.slice();
  for (const emptied of [from, ...jumped]) after[emptied] = 0;
  after[square] = piece;
  const capture = jumped.length > 0;
  const man = isMan(board[from] ?? 0) && (capture || getRow(square) !== getRow(from));
  return { path, board: after, capture, man };
}

/**
 * Returns all legal turns of a player. Pieces move diagonally, kings move one square, and players can choose any capture.
 */
export const draughtsTurns = turnsUnder({
  steps: DIAGONAL_STEPS,
  kingReach: 1,
  crowningEndsTurn: true,
  mustCaptureMost: false,
});

/**
 * Returns all legal turns of a player. Pieces move along rows and columns, kings move any distance, and players have to
 * make the largest capture.
 */
export const turkishDraughtsTurns = turnsUnder({
  steps: STRAIGHT_STEPS,
  kingReach: 7,
  crowningEndsTurn: false,
  mustCaptureMost: true,
});
