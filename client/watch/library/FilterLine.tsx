import type { ReactNode } from 'react';
import styles from './filterLine.module.css';

type FilterLineProps = {
  /** Takes the room that the choices leave. */
  search: ReactNode;
  /** Fields with a choice each. On phones they scroll sideways below the search. */
  children: ReactNode;
};

export const FilterLine = ({ search, children }: FilterLineProps) => (
  <div className={styles.line}>
    <div className={styles.search}>{search}</div>
    <div className={styles.choices}>{children}</div>
  </div>
);
