import type { ReactNode } from 'react';
import { classes } from '../classes.ts';
import './orbit.css';

type OrbitProps = {
  readonly className?: string;
  /** The icon in the middle. */
  readonly children: ReactNode;
};

/** What a whole page is about, as a picture. */
export const Orbit = ({ className, children }: OrbitProps) => (
  <span className={classes('orbit', className)} aria-hidden="true">
    <i />
    <i />
    {children}
  </span>
);
