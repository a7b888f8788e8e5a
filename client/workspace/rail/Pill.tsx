import type { ComponentProps } from 'react';
import styles from './rail.module.css';

type PillProps = ComponentProps<'button'> & {
  label: string;
};

/** A place in the rail that is shown by an icon. */
export const Pill = ({ label, ...rest }: PillProps) => (
  <button type="button" className={styles.pill} aria-label={label} data-tip={label} {...rest} />
);
