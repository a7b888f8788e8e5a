import { CircleAlert } from 'lucide-react';
import styles from './noteLine.module.css';
import type { ChangeNote } from './useChange.ts';

/** What a panel has to say about what was done in it. */
export function NoteLine({ text, isError }: ChangeNote) {
  return (
    <p className={styles.note} role={isError ? 'alert' : 'status'} data-error={isError || undefined}>
      {isError && <CircleAlert className="icon-small" />}
      {text}
    </p>
  );
}
