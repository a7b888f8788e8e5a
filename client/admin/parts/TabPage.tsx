import type { ReactNode } from 'react';
import styles from './parts.module.css';

type TabPageProps = {
  /** True while the page still shows the results of the previous search or filter. */
  readonly isEarlier?: boolean;
  readonly children: ReactNode;
};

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

export const TabHead = ({ title, text, children }: TabHeadProps) => (
  <div className={styles.head}>
    <div className="grow">
      <h2 className="heading">{title}</h2>
      {text && <p>{text}</p>}
    </div>
    {children}
  </div>
);

/** Contains the search field, filters and hint above a list. */
export const Toolbar = ({ children }: { readonly children: ReactNode }) => (
  <div className={styles.tools}>{children}</div>
);

export const getLabelWithCount = (text: string, count: number | undefined): ReactNode =>
  count === undefined ? (
    text
  ) : (
    <>
      {text} <small>{count.toLocaleString()}</small>
    </>
  );
