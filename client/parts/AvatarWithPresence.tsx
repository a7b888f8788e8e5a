import type { PresenceStatus } from '#contract/people/presence.ts';
import type { PublicUser } from '#contract/people/session.ts';
import { PRESENCE_LABELS, usePresence } from '#core/people/presence.ts';
import { Avatar } from '#ui/people/Avatar.tsx';
import { StatusDot } from '#ui/people/StatusDot.tsx';
import { faceOf } from './face.ts';

type AvatarWithPresenceProps = {
  person: PublicUser;
  /** Without one there is no dot. */
  status?: PresenceStatus;
  /** In pixels; the style sheet decides when it is left out. */
  size?: number;
};

/** Somebody's face, and whether they are here. */
export const AvatarWithPresence = ({ person, status, size }: AvatarWithPresenceProps) => (
  <Avatar {...faceOf(person)} size={size}>
    {status && <PresenceDot userId={person.id} status={status} />}
  </Avatar>
);

type PresenceDotProps = {
  userId: string;
  status: PresenceStatus;
};

/** Somebody's presence, for the corner of their avatar. It also tells who is here on a phone only. */
function PresenceDot({ userId, status }: PresenceDotProps) {
  const isOnPhone = usePresence(({ phone }) => status === 'online' && phone.has(userId));
  const label = isOnPhone ? 'Online on phone' : PRESENCE_LABELS[status];
  return <StatusDot status={status} phone={isOnPhone} label={label} />;
}
