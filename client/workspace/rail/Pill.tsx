/*
 * A plain rail button whose later props win, so a caller's data-tip replaces the label there.
 */
import type { ComponentProps } from 'react';
import styles from './rail.module.css';

type PillProps = ComponentProps<'button'> & {
  label: string;
};

export const Pill = ({ label, ...rest }: PillProps) => (
  <button type="button" className={styles.pill} aria-label={label} data-tip={label} {...rest} />
);
