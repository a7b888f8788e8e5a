import type { ReactNode } from 'react';
import { Count } from '#ui/marks/Count.tsx';
import { FoldingSection } from '#ui/rows/FoldingSection.tsx';
import { readCollapsedSections, storeCollapsed } from './collapsedSections.ts';
import styles from './gamesSection.module.css';

type GamesSectionProps = {
  /** Under which it is remembered as folded away. */
  id: string;
  title: string;
  note?: string;
  count?: number;
  children: ReactNode;
};

/** A list of games under a heading that folds it away, for good. */
export const GamesSection = ({ id, title, note, count = 0, children }: GamesSectionProps) => (
  <div className={styles.section}>
    <FoldingSection
      label={
        <>
          <b>{title}</b>
          {note && <small>{note}</small>}
          <Count calm n={count} />
        </>
      }
      startsClosed={readCollapsedSections().includes(id)}
      onFold={isOpen => storeCollapsed(id, !isOpen)}
    >
      {children}
    </FoldingSection>
  </div>
);
