/*
 * Provides the frame for the samples: a titled section, and within it captioned rows that place
 * pieces side by side.
 */
import type { ReactNode } from 'react';
import { joinClasses } from '../joinClasses.ts';

type SectionProps = {
  title: string;
  wide?: boolean;
  children: ReactNode;
};

export function Section({ title, wide, children }: SectionProps) {
  return (
    <section className={joinClasses('kit-section', wide && 'kit-wide')}>
      <h2 className="heading">{title}</h2>
      {children}
    </section>
  );
}

/**
 * Without a caption, the `<small>` element is still rendered, but empty.
 */
export function Line({ caption, children }: { caption?: string; children: ReactNode }) {
  return (
    <div className="kit-line">
      <small>{caption}</small>
      <div className="kit-row">{children}</div>
    </div>
  );
}
