/*
 * Shows server members as a `LongList` of `PersonRow` items, with the caller's controls in each
 * row.
 */
import type { ReactNode } from 'react';
import type { ServerMember } from '#contract/places/servers.ts';
import { LongList } from '#ui/rows/LongList.tsx';
import { PersonRow } from './PersonRow.tsx';
import styles from './people.module.css';

type PeopleListProps = {
  people: readonly ServerMember[];
  /**
   * May return false for a person without controls, as `MembersPage` does for the owner. Bots are
   * listed without this function.
   */
  controls?(person: ServerMember): ReactNode;
};

export function PeopleList({ people, controls }: PeopleListProps) {
  return (
    <LongList
      className={styles.people}
      items={people}
      getText={({ displayName }) => displayName}
      row={person => (
        <PersonRow key={person.id} person={person}>
          {controls?.(person)}
        </PersonRow>
      )}
    />
  );
}
