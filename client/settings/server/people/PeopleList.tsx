import { type ReactNode, useEffect, useRef, useState } from 'react';
import type { ServerMember } from '#contract/places/servers.ts';
import { createPersonFilter } from '#core/people/person.ts';
import { SearchField } from '#ui/controls/SearchField.tsx';
import { focusNear } from '#ui/layers/focus/focusNear.ts';
import { LongList } from '#ui/rows/LongList.tsx';
import { PersonRow } from './PersonRow.tsx';
import styles from './people.module.css';

/** Longer lists have a search field. */
const SHORT_LIST = 10;

type PeopleListProps = {
  people: readonly ServerMember[];
  /** The person for whom the user opened the page. The list scrolls to them and highlights them. */
  highlightedId?: string;
  /** Success text of the last action, shown in that person's row. */
  done?: { readonly userId: string; readonly text: string } | null;
  controls?(person: ServerMember): ReactNode;
};

export function PeopleList({ people, highlightedId, done, controls }: PeopleListProps) {
  const [search, setSearch] = useState('');
  const isLong = people.length > SHORT_LIST;
  const found = isLong ? people.filter(createPersonFilter(search)) : people;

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
    <>
      {isLong && <SearchField label="Search members" value={search} onChange={setSearch} />}
      {found.length < people.length && found.length === 0 && (
        <p className="hint">No one matches “{search.trim()}”.</p>
      )}
      <LongList
        className={styles.people}
        items={found}
        currentId={highlightedId}
        getText={({ displayName }) => displayName}
        row={person => (
          <PersonRow
            key={person.id}
            person={person}
            highlightedRef={person.id === highlightedId ? highlightedRow : undefined}
            outcome={person.id === done?.userId ? done : undefined}
          >
            {controls?.(person)}
          </PersonRow>
        )}
      />
    </>
  );
}
