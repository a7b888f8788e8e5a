/*
 * Draws a button with a picture, a name and an optional second line. Its label replaces the inner
 * text for screen readers, so they announce the name but not `sub`.
 */
import type { ReactNode } from 'react';
import styles from './parts.module.css';

type RowOpenerProps = {
  readonly name: string;
  readonly face: ReactNode;
  readonly sub?: string;
  onOpen(): void;
};

/** First cell of a table row. Opens the row's details. */
export const RowOpener = ({ name, face, sub, onOpen }: RowOpenerProps) => (
  <button type="button" className={styles.opener} aria-label={`Open ${name}`} onClick={onOpen}>
    {face}
    <span className="grow">
      <b className="truncate">{name}</b>
      {sub && <small className="truncate">{sub}</small>}
    </span>
  </button>
);
