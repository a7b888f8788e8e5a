import type { ReactNode } from 'react';
import { classes } from '#ui/classes.ts';
import styles from './steps.module.css';

type StepsProps = {
  readonly steps: readonly ReactNode[];
  /** The one to take next. */
  readonly current?: number;
};

/** How something is done, step by step. */
export const Steps = ({ steps, current }: StepsProps) => (
  <ol className={styles.steps}>
    {steps.map((step, index) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: they are written down once and never change places
      <li key={index} className={classes(index === current && styles.current)}>
        {step}
      </li>
    ))}
  </ol>
);
