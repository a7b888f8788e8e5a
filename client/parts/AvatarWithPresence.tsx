import type { PresenceStatus } from '#contract/people/presence.ts';
import type { PublicUser } from '#contract/people/session.ts';
import { PRESENCE_LABELS, usePresence } from '#core/people/presence.ts';
import { Avatar } from '#ui/people/Avatar.tsx';
import { StatusDot } from '#ui/people/StatusDot.tsx';
import { getAvatarProps } from './avatarProps.ts';

type AvatarWithPresenceProps = {
  person: PublicUser;
  /** If undefined, the avatar has no presence dot. */
  status?: PresenceStatus;
  /** In pixels. Defaults to the size set in CSS. */
  size?: number;
};

export const AvatarWithPresence = ({ person, status, size }: AvatarWithPresenceProps) => (
  <Avatar {...getAvatarProps(person)} size={size}>
    {status && <PresenceDot userId={person.id} status={status} />}
  </Avatar>
);

type PresenceDotProps = {
  userId: string;
  status: PresenceStatus;
};

/** Someone's presence, in the corner of their avatar. Also shows if they are only online on their phone. */
function PresenceDot({ userId, status }: PresenceDotProps) {
  const isOnPhone = usePresence(({ phone }) => status === 'online' && phone.has(userId));
  const label = isOnPhone ? 'Online on phone' : PRESENCE_LABELS[status];
  return <StatusDot status={status} phone={isOnPhone} label={label} />;
}
