import { type ReactNode, useEffect, useRef } from 'react';
import type { ServerMember } from '#contract/places/servers.ts';
import { focusNear } from '#ui/layers/focus/focusNear.ts';
import { LongList } from '#ui/rows/LongList.tsx';
import { PersonRow } from './PersonRow.tsx';
import styles from './people.module.css';

type PeopleListProps = {
  people: readonly ServerMember[];
  /** The person for whom the user opened the page. The list scrolls to them and highlights them. */
  highlightedId?: string;
  controls?(person: ServerMember): ReactNode;
};

export function PeopleList({ people, highlightedId, controls }: PeopleListProps) {
  const highlightedRow = useRef<HTMLLIElement>(null);
  const isHighlightedListed = people.some(({ id }) => id === highlightedId);
  useEffect(() => {
    if (!isHighlightedListed) return;
    // Wait for the next frame, when the list has measured its rows.
    const frame = requestAnimationFrame(() => {
      highlightedRow.current?.scrollIntoView({ block: 'center' });
      // From here, Tab moves to the person's controls. Don't focus a control, because the next key could press it.
      focusNear(highlightedRow.current);
    });
    return () => cancelAnimationFrame(frame);
  }, [isHighlightedListed]);
  return (
    <LongList
      className={styles.people}
      items={people}
      currentId={highlightedId}
      getText={({ displayName }) => displayName}
      row={person => (
        <PersonRow
          key={person.id}
          person={person}
          highlightedRef={person.id === highlightedId ? highlightedRow : undefined}
        >
          {controls?.(person)}
        </PersonRow>
      )}
    />
  );
}
