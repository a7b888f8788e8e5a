/*
 * Renders the placeholder for a list without entries: an icon that is hidden from screen readers,
 * a title and an optional hint. The tone colours the icon's frame and leaves the texts alone.
 */
import type { ReactNode } from 'react';
import { joinClasses } from '#ui/joinClasses.ts';
import styles from './parts.module.css';
import { getToneClass, type Tone } from './tone.ts';

type AdminEmptyStateProps = {
  readonly icon: ReactNode;
  readonly title: string;
  readonly hint?: string;
  readonly tone?: Tone;
};

/** The tone shows whether an empty list is good news. */
export const AdminEmptyState = ({ icon, title, hint, tone }: AdminEmptyStateProps) => (
  <div className={joinClasses('empty', styles.empty)}>
    <span className={joinClasses('picture', getToneClass(tone))} aria-hidden="true">
      {icon}
    </span>
    <b className="heading">{title}</b>
    {hint && <p>{hint}</p>}
  </div>
);
