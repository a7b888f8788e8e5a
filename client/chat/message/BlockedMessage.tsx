import { type MouseEvent, type ReactNode, useState } from 'react';
import { flushSync } from 'react-dom';
import { useIsBlocked } from '#core/people/blocks.ts';
import styles from './message.module.css';

type BlockedMessageProps = {
  /** Null where messages from blocked people are shown, too. */
  readonly authorId: string | null;
  /** Returns the row to show instead, with the given content. */
  instead(line: ReactNode): ReactNode;
  /** Must render exactly one row. */
  readonly children: ReactNode;
};

/** Hides a message from a blocked person until the reader presses "Show". */
export function BlockedMessage({ authorId, instead, children }: BlockedMessageProps) {
  const [isAskedFor, setAskedFor] = useState(false);
  const isCovered = useIsBlocked(authorId) && !isAskedFor;
  if (!isCovered) return children;

  const show = ({ currentTarget }: MouseEvent) => {
    const row = currentTarget.closest('article');
    const rows = row?.parentElement?.children;
    const index = row && rows ? [...rows].indexOf(row) : -1;
    flushSync(() => setAskedFor(true));
    // The button has disappeared, so the focus moves to the message.
    const shown = rows?.[index];
    if (shown instanceof HTMLElement) shown.focus({ preventScroll: true });
  };
  return instead(
    <span className={styles.covered}>
      Blocked message{' '}
      <button type="button" onClick={show}>
        Show
      </button>
    </span>,
  );
}
