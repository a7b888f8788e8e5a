import type { ReactNode } from 'react';
import styles from './filterLine.module.css';

type FilterLineProps = {
  /** The search field. Takes the space that the filters leave. */
  search: ReactNode;
  /** The filters. On phones they scroll sideways below the search. */
  children: ReactNode;
};

export const FilterLine = ({ search, children }: FilterLineProps) => (
  <div className={styles.line}>
    <div className={styles.search}>{search}</div>
    <div className={styles.choices}>{children}</div>
  </div>
);
