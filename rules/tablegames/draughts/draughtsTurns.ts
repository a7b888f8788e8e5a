import type { PlayerIndex } from '#contract/places/tableGames.ts';
import { DIAGONAL_STEPS, type Ray, raysAlong, rowOf, STRAIGHT_STEPS, type Step } from '../squareGrid.ts';

/** 0 empty, 1 a man and 2 a king of player 0, 3 a man and 4 a king of player 1. */
export type DraughtsPiece = 0 | 1 | 2 | 3 | 4;

/** 64 squares, row by row. Player 0's men move towards row 0, player 1's towards row 7. */
export type DraughtsBoard = readonly DraughtsPiece[];

export type DraughtsTurn = {
  /** The start square, then every square the piece lands on. */
  readonly path: readonly number[];
  /** The board after the whole turn. */
  readonly board: DraughtsBoard;
  readonly capture: boolean;
  /** Whether a man captured or came forward, after which no earlier position can return. */
  readonly man: boolean;
};

/** How the turns of one kind of draughts differ from another's. */
type TurnRules = {
  readonly steps: readonly Step[];
  /** How far a king moves, and from how far away and how far beyond it jumps a piece. */
  readonly kingReach: number;
  readonly crowningEndsTurn: boolean;
  readonly mustCaptureMost: boolean;
};

/** A turn on its way: the piece, crowned perhaps, where it is now, its path and the pieces it has jumped. */
type Progress = {
  readonly piece: DraughtsPiece;
  readonly square: number;
  readonly path: readonly number[];
  readonly jumped: readonly number[];
};

export const ownerOf = (piece: DraughtsPiece): PlayerIndex | null =>
  piece === 0 ? null : piece <= 2 ? 0 : 1;

const isMan = (piece: DraughtsPiece): boolean => piece === 1 || piece === 3;

/** What a piece is once it stands on a square: men become kings on the far row. */
function crownedOn(square: number, piece: DraughtsPiece): DraughtsPiece {
  if (piece === 1 && rowOf(square) === 0) return 2;
  if (piece === 3 && rowOf(square) === 7) return 4;
  return piece;
}

function emptySquares(board: DraughtsBoard, ray: Ray): Ray {
  const blocked = ray.findIndex(square => board[square] !== 0);
  return blocked < 0 ? ray : ray.slice(0, blocked);
}

/** Makes the search for a player's legal turns under the rules of one kind of draughts. */
function turnsUnder({ steps, kingReach, crowningEndsTurn, mustCaptureMost }: TurnRules) {
  const kingRays = raysAlong(steps);
  // Men never go backwards.
  const manRays = [
    raysAlong(steps.filter(([rows]) => rows <= 0)),
    raysAlong(steps.filter(([rows]) => rows >= 0)),
  ] as const;

  const raysFrom = ({ piece, square }: Progress): readonly Ray[] =>
    isMan(piece) ? manRays[piece === 1 ? 0 : 1](square) : kingRays(square);
  const reachOf = (piece: DraughtsPiece): number => (isMan(piece) ? 1 : kingReach);

  const advance = ({ piece, path, jumped }: Progress, to: number, over: readonly number[]): Progress => ({
    piece: crownedOn(to, piece),
    square: to,
    path: [...path, to],
    jumped: [...jumped, ...over],
  });

  const movesOf = (board: DraughtsBoard, start: Progress): readonly Progress[] =>
    raysFrom(start)
      .flatMap(ray => emptySquares(board, ray).slice(0, reachOf(start.piece)))
      .map(to => advance(start, to, []));

  /** Adds every way to jump on until no further jump is possible. Jumped pieces stay, and block, until the end. */
  const addCaptures = (found: Progress[], board: DraughtsBoard, now: Progress): void => {
    const reach = reachOf(now.piece);
    let canJump = false;
    for (const ray of raysFrom(now)) {
      const distance = emptySquares(board, ray).length;
      const over = ray[distance];
      if (over === undefined || distance >= reach || now.jumped.includes(over)) continue;
      if (ownerOf(board[over] ?? 0) === ownerOf(now.piece)) continue;
      for (const to of emptySquares(board, ray.slice(distance + 1)).slice(0, reach)) {
        canJump = true;
        const next = advance(now, to, [over]);
        if (crowningEndsTurn && next.piece !== now.piece) found.push(next);
        else addCaptures(found, board, next);
      }
    }
    if (!canJump && now.jumped.length > 0) found.push(now);
  };

  return (board: DraughtsBoard, player: PlayerIndex): readonly DraughtsTurn[] => {
    const starts = board.flatMap((piece, square) =>
      ownerOf(piece) === player ? [{ piece, square, path: [square], jumped: [] }] : [],
    );
    const captures: Progress[] = [];
    for (const start of starts) {
      // The piece is lifted while it jumps, so that it may pass or end on the square it came from.
      addCaptures(captures, board.with(start.square, 0), start);
    }
    if (captures.length === 0) {
      return starts.flatMap(start => movesOf(board, start)).map(move => finish(board, move));
    }
    const most = captures.reduce((record, { jumped }) => Math.max(record, jumped.length), 0);
    return captures
      .filter(({ jumped }) => !mustCaptureMost || jumped.length === most)
      .map(capture => finish(board, capture));
  };
}

/** The turn as a whole, with the board it leaves behind. */
function finish(board: DraughtsBoard, { piece, square, path, jumped }: Progress): DraughtsTurn {
  const [from = square] = path;
  const after = board.slice();
  for (const emptied of [from, ...jumped]) after[emptied] = 0;
  after[square] = piece;
  const capture = jumped.length > 0;
  const man = isMan(board[from] ?? 0) && (capture || rowOf(square) !== rowOf(from));
  return { path, board: after, capture, man };
}

/** Every legal turn of a player: diagonal, with short kings and a free choice among the captures. */
export const draughtsTurns = turnsUnder({
  steps: DIAGONAL_STEPS,
  kingReach: 1,
  crowningEndsTurn: true,
  mustCaptureMost: false,
});

/** Every legal turn of a player: along rows and columns, with flying kings and the largest capture compulsory. */
export const turkishDraughtsTurns = turnsUnder({
  steps: STRAIGHT_STEPS,
  kingReach: 7,
  crowningEndsTurn: false,
  mustCaptureMost: true,
});
