/*
 * Draws a status as its icon and label; the icon is hidden from screen readers, so they read just
 * the label.
 */
import { statusOf } from '#core/suggestions/suggestionRules.ts';
import styles from './ideas.module.css';

export function StatusChip({ status }: { status: number }) {
  const { icon, label } = statusOf(status);
  return (
    <span className={styles.status}>
      <span aria-hidden="true">{icon}</span>
      {label}
    </span>
  );
}
