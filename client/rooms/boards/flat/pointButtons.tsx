import type { PlayerIndex } from '#contract/places/tableGames.ts';
import type { BackgammonState } from '#rules/tablegames/backgammon/backgammonRules.ts';
import { joinClasses } from '#ui/joinClasses.ts';
import { FlatPiece } from './FlatPiece.tsx';
import type { PickButton } from './PickButtons.tsx';
import styles from './points.module.css';

const COLORS = ['white', 'black'] as const;
const PAIRS = Array.from({ length: 12 }, (_, at) => at);

const createCheckers = (count: number, player: PlayerIndex) =>
  // biome-ignore lint/suspicious/noArrayIndexKey: all checkers are the same
  Array.from({ length: count }, (_, at) => <FlatPiece key={`${player} ${at}`} player={player} />);

const describeCounts = (both: readonly number[]) =>
  both.flatMap((count, player) => (count > 0 ? [`${count} ${COLORS[player]}`] : []));

/**
 * Returns a button for each point, for the bar and for the tray. The points are in pairs that face each other, from the far
 * end of the board to the player's home.
 */
export function getPointButtons(
  { points, bar, off }: BackgammonState,
  player: PlayerIndex | null,
): readonly PickButton[] {
  const point = (at: number, side: string | undefined): PickButton => {
    const signed = points[at] ?? 0;
    const both = signed > 0 ? [signed, 0] : [0, -signed];
    return {
      pick: at,
      label: [`point ${at + 1}`, ...describeCounts(both)].join(', '),
      className: joinClasses(styles.point, side, at % 2 === 1 && styles.odd),
      children: createCheckers(Math.abs(signed), signed > 0 ? 0 : 1),
    };
  };
  const pairs = PAIRS.flatMap(at => {
    const [left, right] = player === 1 ? [11 - at, 12 + at] : [12 + at, 11 - at];
    return [point(left, styles.left), point(right, styles.right)];
  });
  const beside = (pick: 'bar' | 'off', both: readonly number[], text: string): PickButton => ({
    pick,
    label: [text, ...describeCounts(both)].join(', '),
    className: styles[pick],
    children: both.flatMap(createCheckers),
  });
  return pairs.toSpliced(12, 0, beside('bar', bar, 'bar')).concat(beside('off', off, 'borne off'));
}
