/*
 * Draws single figures with a label, and the container that lines them up. Numbers get the digit
 * grouping of the user's locale, and any other node is shown unchanged.
 */
import type { ReactNode } from 'react';
import { Card, CardButton } from '#ui/rows/Card.tsx';
import styles from './parts.module.css';
import { getToneClass, type Tone } from './tone.ts';

type StatTileProps = {
  readonly label: string;
  readonly value: ReactNode;
  readonly sub?: string;
  readonly tone?: Tone;
  onClick?(): void;
};

export function StatTile({ label, value, sub, tone, onClick }: StatTileProps) {
  const texts = (
    <>
      <small>{label}</small>
      <b className={getToneClass(tone)}>{typeof value === 'number' ? value.toLocaleString() : value}</b>
      {sub && <small>{sub}</small>}
    </>
  );
  // Both kinds share the same texts and class, so a tile becomes a button only if there is
  // something to open.
  return onClick ? (
    <CardButton className={styles.stat} onClick={onClick}>
      {texts}
    </CardButton>
  ) : (
    <Card className={styles.stat}>{texts}</Card>
  );
}

export const Stats = ({ children }: { readonly children: ReactNode }) => (
  <div className={styles.stats}>{children}</div>
);
