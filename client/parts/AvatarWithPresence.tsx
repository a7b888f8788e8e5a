import type { PresenceStatus } from '#contract/people/presence.ts';
import type { PublicUser } from '#contract/people/session.ts';
import { Avatar } from '#ui/people/Avatar.tsx';
import { faceOf } from './face.ts';
import { PresenceDot } from './PresenceDot.tsx';

interface AvatarWithPresenceProps {
  person: PublicUser;
  /** Without one there is no dot. */
  status?: PresenceStatus;
  /** In pixels; the style sheet decides when it is left out. */
  size?: number;
}

/** Somebody's face, and whether they are here. */
export const AvatarWithPresence = ({ person, status, size }: AvatarWithPresenceProps) => (
  <Avatar {...faceOf(person)} size={size}>
    {status && <PresenceDot userId={person.id} status={status} />}
  </Avatar>
);
