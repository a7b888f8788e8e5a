import type { ReactNode } from 'react';
import { joinClasses } from '../joinClasses.ts';
import './orbit.css';

type OrbitProps = {
  readonly className?: string;
  readonly children: ReactNode;
};

/** A large round icon that shows what a page is about. */
export const Orbit = ({ className, children }: OrbitProps) => (
  <span className={joinClasses('orbit', className)} aria-hidden="true">
    <i />
    <i />
    {children}
  </span>
);
