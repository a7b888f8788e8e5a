import type { ReactNode } from 'react';
import { joinClasses } from '#ui/joinClasses.ts';
import styles from './steps.module.css';

type StepsProps = {
  readonly steps: readonly ReactNode[];
  /** Index of the step that the user should do next. */
  readonly current?: number;
};

export const Steps = ({ steps, current }: StepsProps) => (
  <ol className={styles.steps}>
    {steps.map((step, index) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: the steps never change
      <li key={index} className={joinClasses(index === current && styles.current)}>
        {step}
      </li>
    ))}
  </ol>
);
