import type { ReactNode } from 'react';
import styles from './parts.module.css';

type TabPageProps = {
  /** What it shows answers an earlier question. */
  readonly isEarlier?: boolean;
  readonly children: ReactNode;
};

/** The scrolling page of a tab. */
export const TabPage = ({ isEarlier, children }: TabPageProps) => (
  <div className={`scroll ${styles.page}`} aria-busy={isEarlier}>
    {children}
  </div>
);

type TabHeadProps = {
  readonly title: ReactNode;
  readonly text?: ReactNode;
  readonly children?: ReactNode;
};

/** A page's heading, with its controls opposite. */
export const TabHead = ({ title, text, children }: TabHeadProps) => (
  <div className={styles.head}>
    <div className="grow">
      <h2 className="heading">{title}</h2>
      {text && <p>{text}</p>}
    </div>
    {children}
  </div>
);

/** Search, filters and a note above a list. */
export const Toolbar = ({ children }: { readonly children: ReactNode }) => (
  <div className={styles.tools}>{children}</div>
);

/** A choice of a filter, with how many are in it. */
export const withCount = (text: string, count: number | undefined): ReactNode =>
  count === undefined ? (
    text
  ) : (
    <>
      {text} <small>{count.toLocaleString()}</small>
    </>
  );
