/*
 * Places the shared profile card body in a floating tooltip beside the hovered element. The body
 * gets no `onClose`, and that is what makes it leave out its controls.
 */
import type { Person } from '#core/people/person.ts';
import { Anchored } from '#ui/layers/Anchored.tsx';
import { getHoverCardPosition } from './cardPosition.ts';
import { ProfileCardBody } from './ProfileCardBody.tsx';
import styles from './profileCard.module.css';

type HoverCardProps = {
  person: Person;
  at: Element;
};

/** A short profile card shown on hover. It has no controls. */
export default function HoverCard({ person, at }: HoverCardProps) {
  return (
    <Anchored at={at} placement={getHoverCardPosition} className={`float ${styles.hover}`} role="tooltip">
      <ProfileCardBody person={person} />
    </Anchored>
  );
}
