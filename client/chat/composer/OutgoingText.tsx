import type { ReactNode } from 'react';
import styles from './outgoingText.module.css';

type OutgoingTextProps = {
  readonly text: string;
  readonly picture?: ReactNode;
  /** The message's state: sending, or why it failed. */
  readonly note: string;
  readonly isError?: boolean;
  /** Buttons for the message, such as "Discard". */
  readonly children?: ReactNode;
};

/** A sent message that isn't in the conversation yet, as an item of the list above the field. */
export const OutgoingText = ({ text, picture, note, isError, children }: OutgoingTextProps) => (
  <li className={styles.quoted}>
    {picture}
    <div className={styles.words}>
      {text && <q className="scroll text">{text}</q>}
      <small className={isError ? styles.error : undefined} role={isError ? 'alert' : 'status'}>
        {note}
      </small>
    </div>
    {children && <div className={styles.steps}>{children}</div>}
  </li>
);
