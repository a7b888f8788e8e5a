import type { PresenceStatus } from '../../../../contract/people/presence.ts';
import { useChat } from '../../../core/live/chat.ts';
import { PRESENCE_LABELS } from '../../../core/presence/presence.ts';
import { PresenceDot } from '../../../ui/people/PresenceDot.tsx';

/** Somebody's presence, for the corner of their avatar. It also tells who is here on a phone only. */
export function PersonDot({ userId, status }: { userId: string; status: PresenceStatus }) {
  const isOnPhone = useChat(({ phone }) => status === 'online' && phone.includes(userId));
  const label = isOnPhone ? 'Online on phone' : PRESENCE_LABELS[status];
  return <PresenceDot status={status} phone={isOnPhone} label={label} />;
}
