/*
 * Lays out a library entry as a card with its poster, its summary and a place for buttons. The
 * card has no actions of its own: the caller passes them as children, so different lists can offer
 * different ones for the same entry.
 */
import type { ReactNode } from 'react';
import type { WatchEntry } from '#contract/library/watch.ts';
import { joinClasses } from '#ui/joinClasses.ts';
import { Card } from '#ui/rows/Card.tsx';
import { WatchEntrySummary } from '../kit/WatchEntrySummary.tsx';
import { WatchPoster } from '../kit/WatchPoster.tsx';
import styles from './library.module.css';

type EntryCardProps = {
  entry: WatchEntry;
  /** Puts the buttons on their own line below. */
  wide?: boolean;
  children: ReactNode;
};

export const EntryCard = ({ entry, wide, children }: EntryCardProps) => (
  <Card className={joinClasses(styles.entry, wide && styles.wide)}>
    <WatchPoster poster={entry.poster} title={entry.title} className={styles.poster} />
    <WatchEntrySummary entry={entry} />
    <div className={styles.actions}>{children}</div>
  </Card>
);
