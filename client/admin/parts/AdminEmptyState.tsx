import type { ReactNode } from 'react';
import { classes } from '#ui/classes.ts';
import styles from './parts.module.css';
import { inkOf, type Tone } from './tone.ts';

type AdminEmptyStateProps = {
  readonly icon: ReactNode;
  readonly title: string;
  readonly hint?: string;
  readonly tone?: Tone;
};

/** Shown instead of an empty list. The tone tells whether empty is good. */
export const AdminEmptyState = ({ icon, title, hint, tone }: AdminEmptyStateProps) => (
  <div className={classes('empty', styles.empty)}>
    <span className={classes('picture', inkOf(tone))} aria-hidden="true">
      {icon}
    </span>
    <b className="heading">{title}</b>
    {hint && <p>{hint}</p>}
  </div>
);
