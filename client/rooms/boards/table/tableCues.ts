import type { GameResult, PlayerIndex, TableSnapshot } from '#contract/places/tableGames.ts';
import type { GameInPlay } from '#rules/tablegames/gameInPlay.ts';
import type { TableReplica } from '#rules/tablegames/tableReplica.ts';

type TableCue = 'move' | 'capture' | 'start' | 'win' | 'lose' | 'draw' | 'end';

/** The parts of a table's state that have a sound when they change. */
export type TableSoundState = {
  /** Identifies the table and the game. A rematch is another game. */
  readonly game: string;
  readonly status: TableSnapshot['status'];
  readonly applied: number;
  /** Increases when a piece is captured. */
  readonly captures: number;
  /** The sound for this user when the game ends: for winning, losing or a draw. */
  readonly end: TableCue;
};

const sum = (counts: readonly number[]) => counts.reduce((all, count) => all + count, 0);

function countCaptures(view: GameInPlay | null): number {
  switch (view?.game) {
    case 'chess':
    case 'draughts':
    case 'turkish-draughts':
      return -[...view.state.board].filter(Boolean).length;
    case 'backgammon':
      return sum(view.state.bar);
    default:
      return 0;
  }
}

function getEndCue(result: GameResult | null, player: PlayerIndex | null): TableCue {
  if (player === null || !result) return 'end';
  switch (result.kind) {
    case 'draw':
      return 'draw';
    case 'win':
      return result.winner === player ? 'win' : 'lose';
    case 'ranking':
      return result.order[0] === player ? 'win' : 'lose';
    case 'abandoned':
      return 'end';
  }
}

export const getTableSoundState = ({
  table,
  applied,
  view,
  result,
  myPlayerIndex,
}: TableReplica): TableSoundState => ({
  game: `${table.tableId} ${table.seed}`,
  status: table.status,
  applied,
  captures: countCaptures(view),
  end: getEndCue(result, myPlayerIndex),
});

/** Returns the sound to play now, and the one to play a moment later, when the sound of the last move is over. */
export function getTableCues(
  before: TableSoundState,
  now: TableSoundState,
): { now?: TableCue; later?: TableCue } {
  const hasMoved = before.game === now.game && now.applied > before.applied;
  const cues = hasMoved ? ({ now: now.captures > before.captures ? 'capture' : 'move' } as const) : {};
  if (before.status !== 'playing' && now.status === 'playing') return { now: 'start', ...cues };
  return before.status === 'playing' && now.status === 'finished' ? { ...cues, later: now.end } : cues;
}
