import type { ReactNode } from 'react';
import { classes } from '../classes.ts';

type SectionProps = {
  title: string;
  wide?: boolean;
  children: ReactNode;
};

export function Section({ title, wide, children }: SectionProps) {
  return (
    <section className={classes('k', wide && 'w2')}>
      <h2 className="h">{title}</h2>
      {children}
    </section>
  );
}

/** A line of examples with a small caption. */
export function Line({ caption, children }: { caption?: string; children: ReactNode }) {
  return (
    <div className="st1">
      <small>{caption}</small>
      <div className="r">{children}</div>
    </div>
  );
}
