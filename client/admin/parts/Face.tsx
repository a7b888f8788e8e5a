/*
 * Draws the pictures of people and servers in the console, singly, as buttons or as a pile. Each
 * picture address passes the same filter, which turns anything but an upload path of this server
 * into null. The choice between buttons and a pile depends on the number of people: up to three
 * each get a button that hands their id to `onUser`, and more share one pile without a click
 * handler.
 */
import type { AdminPerson } from '#contract/installation/adminRecords.ts';
import { API_BASE } from '#core/platform/origins.ts';
import { joinNames } from '#core/text/format.ts';
import { Avatar } from '#ui/people/Avatar.tsx';
import { SquareIcon } from '#ui/people/SquareIcon.tsx';
import styles from './parts.module.css';

type FaceProps = {
  readonly name: string;
  readonly url: string | null;
  readonly size?: number;
};

/** Allows only pictures from this server, because another site would see the owner's IP address. */
const getOwnPictureUrl = (url: string | null) => (url?.startsWith('/api/uploads/') ? API_BASE + url : null);

/**
 * Marked as hidden from screen readers, so the element around it has to carry the name, as the
 * button and the pile below do with `aria-label`.
 */
export const Face = ({ name, url, size = 32 }: FaceProps) => (
  <Avatar name={name.trim()} src={getOwnPictureUrl(url)} size={size} aria-hidden="true" />
);

export const ServerFace = ({ name, url, size = 32 }: FaceProps) => (
  <SquareIcon name={name.trim()} src={getOwnPictureUrl(url)} size={size} aria-hidden="true" />
);

type FaceButtonProps = {
  readonly person: AdminPerson;
  onUser(id: string): void;
};

export const FaceButton = ({ person, onUser }: FaceButtonProps) => (
  <button
    type="button"
    className={styles.faceButton}
    aria-label={`Open @${person.userName}`}
    data-tip={`Open @${person.userName}`}
    onClick={() => onUser(person.id)}
  >
    <Face name={person.displayName} url={person.avatarUrl} />
  </button>
);

const MAX_FACES = 5;

function FacePile({ people }: { readonly people: readonly AdminPerson[] }) {
  // Zero or negative if everyone fits, and then no counter is drawn. Eight people give five faces
  // and `+3`.
  const others = people.length - MAX_FACES;
  // Built from everyone, not only from the faces drawn, so the label also covers the people behind
  // the counter.
  const names = joinNames(people.map(({ displayName }) => displayName));
  return (
    <span className="faces" role="img" aria-label={names} data-tip={names}>
      {people.slice(0, MAX_FACES).map(({ id, displayName, avatarUrl }) => (
        <Face key={id} name={displayName} url={avatarUrl} />
      ))}
      {others > 0 && <span className={`avatar ${styles.others}`}>+{others}</span>}
    </span>
  );
}

type RoomPeopleProps = { readonly people: readonly AdminPerson[]; onUser(id: string): void };

/** Avatars of the people in a channel or room. If there are at most three, each opens the person's account. */
export const RoomPeople = ({ people, onUser }: RoomPeopleProps) =>
  people.length > 3 ? (
    <FacePile people={people} />
  ) : (
    <span className={styles.roomPeople}>
      {people.map(person => (
        <FaceButton key={person.id} person={person} onUser={onUser} />
      ))}
    </span>
  );
