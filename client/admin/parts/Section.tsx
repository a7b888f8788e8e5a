/*
 * Draws a card with a heading row above its content. The card is a region labelled with its title,
 * so `title` has to be a plain string, while `sub` and `end` can be any node.
 */
import type { ReactNode } from 'react';
import { joinClasses } from '#ui/joinClasses.ts';
import { Card } from '#ui/rows/Card.tsx';
import styles from './parts.module.css';

type SectionProps = {
  readonly title: string;
  readonly sub?: ReactNode;
  /** Shown at the end of the heading, such as a button. */
  readonly end?: ReactNode;
  readonly className?: string;
  readonly children: ReactNode;
};

export const Section = ({ title, sub, end, className, children }: SectionProps) => (
  <Card className={joinClasses(styles.section, className)} role="region" aria-label={title}>
    <header>
      <h3 className="heading">{title}</h3>
      {sub && <small>{sub}</small>}
      {end}
    </header>
    {children}
  </Card>
);
