import type { Person } from '#core/people/person.ts';
import { Placed } from '#ui/layers/Placed.tsx';
import { hoverCardPlace } from './cardPlace.ts';
import { ProfileCardBody } from './ProfileCardBody.tsx';
import styles from './profileCard.module.css';

type HoverCardProps = {
  person: Person;
  at: Element;
};

/** A short profile card shown on hover. It has no controls. */
export default function HoverCard({ person, at }: HoverCardProps) {
  return (
    <Placed at={at} placement={hoverCardPlace} className={`float ${styles.hover}`} role="tooltip">
      <ProfileCardBody person={person} />
    </Placed>
  );
}
