import { type MouseEvent, type ReactNode, useState } from 'react';
import { flushSync } from 'react-dom';
import { useIsBlocked } from '#core/people/blocks.ts';
import styles from './message.module.css';

type CoveredProps = {
  /** Null where people want to read everybody. */
  readonly authorId: string | null;
  /** The row that stands in place of the covered one, with what it says. */
  instead(line: ReactNode): ReactNode;
  /** One row. */
  readonly children: ReactNode;
};

/** What a blocked person has said is covered, until the reader asks for it. */
export function Covered({ authorId, instead, children }: CoveredProps) {
  const [isAskedFor, setAskedFor] = useState(false);
  const isCovered = useIsBlocked(authorId) && !isAskedFor;
  if (!isCovered) return children;

  const show = ({ currentTarget }: MouseEvent) => {
    const row = currentTarget.closest('article');
    const rows = row?.parentElement?.children;
    const index = row && rows ? [...rows].indexOf(row) : -1;
    flushSync(() => setAskedFor(true));
    // The button is gone: the keyboard goes on from the message.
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
