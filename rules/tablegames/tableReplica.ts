import type {
  GameMove,
  GameResult,
  PlayerIndex,
  TableMovedEvent,
  TableMoveEntry,
  TableSnapshot,
} from '#contract/places/tableGames.ts';
import type { GameEngine, PreparedMove } from './gameEngine.ts';
import { engineFor } from './gameEngines.ts';
import { type GameInPlay, getPlayerView, playMove, startGame } from './gameInPlay.ts';

/**
 * One game table as this client sees it: the server's record, and the game's state, calculated from the seed and the logged
 * moves. If a move doesn't fit, the replica stops working and has to be replaced.
 */
export class TableReplica {
  /**
   * The server's latest record of the table. The session replaces it if only the status, the result
   * or the clock has changed.
   */
  table: TableSnapshot;
  readonly userId: string;
  /** The game after the applied moves. Null if no game is being played. */
  #inPlay: GameInPlay | null = null;
  /** Number of logged moves that the state contains. */
  applied = 0;
  desynced = false;

  constructor(table: TableSnapshot, userId: string) {
    this.table = table;
    this.userId = userId;
    const { game, status, seed, players, moves } = table;
    if (!game || (status !== 'playing' && status !== 'finished')) return;
    try {
      this.#inPlay = startGame(game, { seed, players });
      for (const entry of moves) this.#step(entry);
    } catch {
      this.desynced = true;
    }
  }

  get engine(): GameEngine | null {
    return engineFor(this.table.game);
  }

  /** The user's index among the players. Null for spectators. */
  get myPlayerIndex(): PlayerIndex | null {
    const userId = this.userId.toLowerCase();
    const index = this.table.playerUserIds?.findIndex(id => id.toLowerCase() === userId) ?? -1;
    return index < 0 ? null : index;
  }

  get turn(): PlayerIndex | null {
    const isPlaying = this.table.status === 'playing' && this.state !== null && !this.desynced;
    return isPlaying ? this.#rules().turn(this.state) : null;
  }

  get myTurn(): boolean {
    return this.turn !== null && this.turn === this.myPlayerIndex;
  }

  /** The whole game, including hidden tiles. */
  get state(): GameInPlay['state'] | null {
    return this.#inPlay?.state ?? null;
  }

  /** The game as the user can see it. Spectators get the whole state. */
  get view(): GameInPlay | null {
    if (this.#inPlay === null || this.myPlayerIndex === null) return this.#inPlay;
    return getPlayerView(this.#inPlay, this.myPlayerIndex);
  }

  get result(): GameResult | null {
    return this.table.result ?? (this.state === null ? null : this.#rules().result(this.state));
  }

  /**
   * Applies a move that the server has accepted. Returns "stale" if the move was already applied, and "resync" if the whole
   * table has to be loaded again.
   */
  receive(event: TableMovedEvent): 'ok' | 'stale' | 'resync' {
    if (this.desynced || this.state === null) return 'resync';
    if (event.index < this.applied) return 'stale';
    try {
      this.#step(event);
    } catch {
      this.desynced = true;
      return 'resync';
    }
    const { index, seat, move, nextSeat, serverTime, outcome } = event;
    this.table = {
      ...this.table,
      moves: [...this.table.moves, { index, seat, move, nextSeat }],
      nextSeat,
      turnStartedAt: serverTime,
      result: outcome ?? this.table.result,
      status: outcome ? 'finished' : this.table.status,
    };
    return 'ok';
  }

  /**
   * Checks a move by the user and returns the data for the server. The state only changes when the
   * server announces the move.
   */
  prepare(move: GameMove): PreparedMove {
    const seat = this.myPlayerIndex;
    if (seat === null || !this.myTurn) throw new Error('It is not your turn.');
    const engine = this.#rules();
    const after = engine.apply(this.state, seat, move);
    return { expectedIndex: this.applied, move, nextSeat: engine.turn(after), outcome: engine.result(after) };
  }

  /** Returns when the current turn ends, in milliseconds on the server's clock. */
  deadline(): number | null {
    const { turnStartedAt, moveSeconds } = this.table;
    return turnStartedAt ? Date.parse(turnStartedAt) + moveSeconds * 1000 : null;
  }

  #rules(): GameEngine {
    const engine = this.engine;
    if (!engine) throw new Error(`No rules for the game ${this.table.game}.`);
    return engine;
  }

  #step(entry: TableMoveEntry): void {
    if (entry.index !== this.applied) throw new Error('Move log gap.');
    if (this.#inPlay === null) throw new Error('No game is being played.');
    const after = playMove(this.#inPlay, entry.seat, entry.move);
    if (this.#rules().turn(after.state) !== (entry.nextSeat ?? null)) throw new Error('Turn mismatch.');
    this.#inPlay = after;
    this.applied += 1;
  }
}
