/*
 * Builds two draughts engines from one factory, which takes the start board, the turn generator
 * and the draw counting of a variant. A move arrives as a path of squares and is matched against
 * freshly generated turns, and the matching turn already carries the board that results. The
 * outcome is worked out once, right after a turn, and stored in the state. Turn order, legal moves
 * and the reported result then read that stored value.
 */
import type { DraughtsMove, GameId, GameResult, PlayerIndex } from '#contract/places/tableGames.ts';
import type { GameEngine } from '../gameEngine.ts';
import { illegalMove, moveFields, requireTurn } from '../illegalMove.ts';
import { getColumn, getRow } from '../squareGrid.ts';
import {
  type DraughtsBoard,
  type DraughtsPiece,
  type DraughtsTurn,
  draughtsTurns,
  getOwner,
  turkishDraughtsTurns,
} from './draughtsTurns.ts';

/**
 * `turn` keeps naming the player who would be next even after the game has ended, so `result` has
 * to be looked at first.
 */
export type DraughtsState = {
  readonly board: DraughtsBoard;
  readonly turn: PlayerIndex;
  /** Number of turns in a row without progress. Each variant counts them in its own way. */
  readonly quiet: number;
  /** The keys of the positions since the last capture or the last move of a man. */
  readonly history: readonly string[];
  readonly last: DraughtsMove | null;
  readonly result: GameResult | null;
};

type DraughtsVariant = {
  readonly id: GameId;
  readonly title: string;
  readonly initBoard: DraughtsBoard;
  /**
   * An empty list means that the player has lost, whether blocked or without pieces.
   */
  readonly turns: (board: DraughtsBoard, player: PlayerIndex) => readonly DraughtsTurn[];
  /** Returns the `quiet` counter after a turn. */
  readonly quiet: (counter: number, turn: DraughtsTurn) => number;
  readonly quietLimit: number;
  readonly quietReason: string;
};

/**
 * The player to move is part of the key, so the same board with the other player to move counts as
 * a different position.
 */
const positionKey = (board: DraughtsBoard, turn: PlayerIndex): string => `${turn}:${board.join('')}`;

/** Creates the engine for one kind of draughts, and a function that returns the legal moves of a single piece. */
function createDraughtsEngine(variant: DraughtsVariant) {
  const getTurn = (state: DraughtsState) => (state.result ? null : state.turn);

  const legalMoves = (state: DraughtsState): readonly DraughtsMove[] =>
    state.result ? [] : variant.turns(state.board, state.turn).map(({ path }) => ({ path }));

  const apply = (state: DraughtsState, seat: PlayerIndex, move: unknown): DraughtsState => {
    requireTurn(getTurn(state), seat);
    const { path } = moveFields(move);
    // The path comes from outside and is only compared. The board that gets stored is the
    // generated one.
    const turn = variant.turns(state.board, seat).find(legal => isSamePath(legal.path, path));
    if (!turn) throw illegalMove('not a legal turn');

    const next = 1 - seat;
    const key = positionKey(turn.board, next);
    // Neither a capture nor a man's move can be undone, so earlier positions cannot return and
    // their keys can go. The new key is stored in both cases.
    const history = turn.capture || turn.man ? [key] : [...state.history, key];
    const quiet = variant.quiet(state.quiet, turn);
    const played = { board: turn.board, turn: next, quiet, history, last: { path: turn.path } };
    return { ...played, result: getResult(variant, played) };
  };

  const engine: GameEngine<DraughtsState> = {
    id: variant.id,
    title: variant.title,
    playerCounts: [2],
    // The start position is entered in the history at once, so that it counts as its own first
    // occurrence.
    init: () => ({
      board: variant.initBoard,
      turn: 0,
      quiet: 0,
      history: [positionKey(variant.initBoard, 0)],
      last: null,
      result: null,
    }),
    turn: getTurn,
    legalMoves,
    apply,
    result: state => state.result,
    view: state => state,
    // A player who runs out of time gets the first generated move, or null if the game is over.
    timeoutMove: state => legalMoves(state)[0] ?? null,
  };

  const legalMovesFrom = (state: DraughtsState, square: number): readonly DraughtsMove[] =>
    legalMoves(state).filter(({ path }) => path[0] === square);

  return { engine, legalMovesFrom };
}

/**
 * The length check is needed because `every` only walks the legal path: without it, [8, 17, 26]
 * would match a legal [8, 17].
 */
const isSamePath = (legal: readonly number[], path: unknown): boolean =>
  Array.isArray(path) && path.length === legal.length && legal.every((square, i) => square === path[i]);

function getResult(variant: DraughtsVariant, state: Omit<DraughtsState, 'result'>): GameResult | null {
  const { board, turn, quiet, history } = state;
  // This comes before the draws, so a turn that leaves the opponent without a move wins even if it
  // also reaches the quiet limit.
  if (variant.turns(board, turn).length === 0) {
    const hasPieces = board.some(piece => getOwner(piece) === turn);
    return { kind: 'win', winner: 1 - turn, reason: hasPieces ? 'no legal moves' : 'no pieces left' };
  }
  if (quiet >= variant.quietLimit) return { kind: 'draw', reason: variant.quietReason };
  const key = positionKey(board, turn);
  // The history already contains the current position, so 3 means two earlier occurrences and this
  // one.
  if (history.filter(earlier => earlier === key).length >= 3)
    return { kind: 'draw', reason: 'threefold repetition' };
  return null;
}

/** Creates the start board from a function that returns the piece on each square. */
function startBoard(startsAt: (row: number, column: number) => DraughtsPiece): DraughtsBoard {
  return Array.from({ length: 64 }, (_, square) => startsAt(getRow(square), getColumn(square)));
}

/**
 * Filtering makes a new array, so sorting leaves the board untouched. Exactly one 2 and one 4 must
 * remain, in either order on the board.
 */
const isKingAgainstKing = (board: DraughtsBoard): boolean =>
  board
    .filter(piece => piece !== 0)
    .sort()
    .join('') === '24';

/**
 * Pieces stand where row plus column is odd, four to a row, so three rows give each player 12.
 * Square 1 (row 0, column 1) gets a 3, and square 40 (row 5, column 0) gets a 1.
 */
export const draughts = createDraughtsEngine({
  id: 'draughts',
  title: 'Draughts',
  initBoard: startBoard((row, column) => ((row + column) % 2 === 0 ? 0 : row <= 2 ? 3 : row >= 5 ? 1 : 0)),
  turns: draughtsTurns,
  // Turns of both players are counted, so the limit of 40 is reached after 20 quiet turns each.
  quiet: (counter, turn) => (turn.capture || turn.man ? 0 : counter + 1),
  quietLimit: 40,
  quietReason: '40 moves without a capture or man move',
});

/**
 * Two full rows give each player 16 men, with the outermost rows 0 and 7 left empty.
 */
export const turkishDraughts = createDraughtsEngine({
  id: 'turkish-draughts',
  title: 'Turkish Draughts',
  initBoard: startBoard(row => (row === 1 || row === 2 ? 3 : row === 5 || row === 6 ? 1 : 0)),
  turns: turkishDraughtsTurns,
  // The capture that leaves two kings sets the counter to 0, and the next turn makes it 1.
  quiet: (counter, turn) => (!turn.capture && isKingAgainstKing(turn.board) ? counter + 1 : 0),
  quietLimit: 20,
  quietReason: 'king against king for 20 moves',
});

export const draughtsEngine = draughts.engine;
export const turkishDraughtsEngine = turkishDraughts.engine;
