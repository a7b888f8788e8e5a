/*
 * Draws one cell as read-only markup, in a form chosen by the column's type. Every cell is a
 * string: a checkbox is on only for the exact text `true`, and empty text shows as a dash unless
 * the column is a checkbox or a rating.
 */
import type { TableColumn } from '#contract/chat/channelTables.ts';
import { joinClasses } from '#ui/joinClasses.ts';
import styles from './table.module.css';
import { countStars } from './tableRules.ts';

const STARS = [1, 2, 3, 4, 5];

type TableCellProps = {
  readonly column: TableColumn;
  readonly value: string;
};

export function TableCell({ column: { type, options }, value }: TableCellProps) {
  if (type === 'checkbox') {
    const isOn = value === 'true';
    return (
      <span
        className={joinClasses(styles.switch, isOn && styles.on)}
        role="img"
        aria-label={isOn ? 'Yes' : 'No'}
      />
    );
  }
  if (type === 'rating') {
    const lit = countStars(value);
    return (
      <span className={styles.stars} role="img" aria-label={`${lit} out of 5`}>
        {STARS.map(star => (
          <i key={star} className={star <= lit ? styles.lit : undefined}>
            ★
          </i>
        ))}
      </span>
    );
  }
  if (!value) return <span className="dim">-</span>;
  if (type !== 'select')
    return <span className={type === 'text' ? styles.text : styles.number}>{value}</span>;
  // The option's position picks one of four colours: index 5 gives 5 % 4 = 1. A value that is not
  // among the options has index -1, which is raised to 0.
  return (
    <span className={styles.choice} data-color={Math.max(0, options.indexOf(value)) % 4}>
      {value}
    </span>
  );
}
