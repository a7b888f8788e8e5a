import type { ReactNode } from 'react';
import styles from './quoted.module.css';

type QuotedProps = {
  readonly text: string;
  /** Stands before the words: the picture that goes with them. */
  readonly picture?: ReactNode;
  /** What is with them: that they are on their way, or why they are still here. */
  readonly note: string;
  readonly isError?: boolean;
  /** Buttons. */
  readonly children?: ReactNode;
};

/** Words that have left their field and stand nowhere else yet. In a list above the field. */
export const Quoted = ({ text, picture, note, isError, children }: QuotedProps) => (
  <li className={styles.quoted}>
    {picture}
    <div className={styles.words}>
      {text && <q className="scroll">{text}</q>}
      <small className={isError ? styles.error : undefined} role={isError ? 'alert' : 'status'}>
        {note}
      </small>
    </div>
    {children && <div className={styles.steps}>{children}</div>}
  </li>
);
