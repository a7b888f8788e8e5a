export type GameId = 'okey' | 'okey101' | 'chess' | 'turkish-draughts' | 'draughts' | 'backgammon';

/** The index of a player in a game, from 0 to players − 1. It isn't the number of their seat in the room. */
export type PlayerIndex = number;

export type ChessMove = {
  readonly from: number;
  readonly to: number;
  readonly promotion?: 'q' | 'r' | 'b' | 'n';
};

/** The start square, then every square that the piece lands on. */
export type DraughtsMove = { readonly path: readonly number[] };

/** One checker moved by one die. */
export type BackgammonMove = { readonly from: number | 'bar'; readonly to: number | 'off' };

export type OkeyDraw = { readonly type: 'draw'; readonly from: 'pile' | 'discard' };
export type OkeyDiscard = { readonly type: 'discard'; readonly tile: number };

export type OkeyMove = OkeyDraw | OkeyDiscard | { readonly type: 'finish'; readonly tile: number };

export type Okey101Move =
  | OkeyDraw
  | OkeyDiscard
  | { readonly type: 'openMelds'; readonly melds: readonly (readonly number[])[] }
  | {
      readonly type: 'addToMeld';
      readonly meld: number;
      readonly tile: number;
      readonly position: 'start' | 'end';
    }
  | {
      readonly type: 'swapJoker';
      readonly meld: number;
      readonly jokerTile: number;
      readonly withTile: number;
    };

export type GameMove = ChessMove | DraughtsMove | BackgammonMove | OkeyMove | Okey101Move;

export type GameResult =
  | { readonly kind: 'win'; readonly winner: PlayerIndex; readonly reason: string }
  | { readonly kind: 'draw'; readonly reason: string }
  | { readonly kind: 'ranking'; readonly order: readonly PlayerIndex[]; readonly reason: string }
  | { readonly kind: 'abandoned'; readonly loser: PlayerIndex | null; readonly reason: string };

export type TableMoveEntry = {
  /** Position of the move in the log, starting at 0. */
  readonly index: number;
  readonly seat: PlayerIndex;
  readonly move: GameMove;
  /** The player who moves next. Null if the game is over. */
  readonly nextSeat: PlayerIndex | null;
};

export type TableSnapshot = {
  readonly tableId: number;
  /** Increases with every change. Ignore snapshots that are older than the current one. */
  readonly revision: number;
  readonly serverTime: string;
  readonly game: GameId | null;
  readonly seed: number;
  readonly status: 'idle' | 'waiting' | 'playing' | 'finished';
  readonly players: number;
  readonly playerUserIds?: readonly string[];
  /** For each player, the index of their seat in the room. */
  readonly playerSeats: readonly number[];
  readonly moves: readonly TableMoveEntry[];
  readonly nextSeat: PlayerIndex | null;
  readonly turnStartedAt: string | null;
  readonly moveSeconds: number;
  readonly result: GameResult | null;
  readonly ranked: boolean;
};

export type TableMovedEvent = TableMoveEntry & {
  readonly tableId: number;
  readonly serverTime: string;
  readonly outcome: GameResult | null;
};
