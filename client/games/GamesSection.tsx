import type { ReactNode } from 'react';
import { Count } from '#ui/marks/Count.tsx';
import { FoldingSection } from '#ui/rows/FoldingSection.tsx';
import { readCollapsedSections, saveCollapsed } from './collapsedSections.ts';
import styles from './gamesSection.module.css';

type GamesSectionProps = {
  /** Key under which this device saves whether the section is collapsed. */
  id: string;
  title: string;
  note?: string;
  count?: number;
  children: ReactNode;
};

/** A list of games that can be collapsed by its heading. Stays collapsed on the next visit. */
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
      onFold={isOpen => saveCollapsed(id, !isOpen)}
    >
      {children}
    </FoldingSection>
  </div>
);
