import type { GameResult, PlayerIndex, TableSnapshot } from '#contract/places/tableGames.ts';
import type { GameInPlay } from '#rules/tablegames/gameInPlay.ts';
import type { TableReplica } from '#rules/tablegames/tableReplica.ts';

type TableCue = 'move' | 'capture' | 'start' | 'win' | 'lose' | 'draw' | 'end';

/** What tells that something at a table can be heard. */
export type HeardTable = {
  /** The table and its game: a rematch is another one. */
  readonly game: string;
  readonly status: TableSnapshot['status'];
  readonly applied: number;
  /** Grows when a piece is taken. */
  readonly captures: number;
  /** What the end of the game sounds like to this user. */
  readonly end: TableCue;
};

const sum = (counts: readonly number[]) => counts.reduce((all, count) => all + count, 0);

function captureSignal(view: GameInPlay | null): number {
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

function endCue(result: GameResult | null, player: PlayerIndex | null): TableCue {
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

export const heardTable = ({ table, applied, view, result, myPlayerIndex }: TableReplica): HeardTable => ({
  game: `${table.tableId} ${table.seed}`,
  status: table.status,
  applied,
  captures: captureSignal(view),
  end: endCue(result, myPlayerIndex),
});

/** What is to be heard now, and what a moment later, once a last move has died away. */
export function tableCues(before: HeardTable, now: HeardTable): { now?: TableCue; later?: TableCue } {
  const hasMoved = before.game === now.game && now.applied > before.applied;
  const cues = hasMoved ? ({ now: now.captures > before.captures ? 'capture' : 'move' } as const) : {};
  if (before.status !== 'playing' && now.status === 'playing') return { now: 'start', ...cues };
  return before.status === 'playing' && now.status === 'finished' ? { ...cues, later: now.end } : cues;
}
