import type { PresenceStatus } from '#contract/people/presence.ts';
import { useChat } from '#core/messages/chat.ts';
import { PRESENCE_LABELS } from '#core/people/presence.ts';
import { StatusDot } from '#ui/people/StatusDot.tsx';

interface PresenceDotProps {
  userId: string;
  status: PresenceStatus;
}

/** Somebody's presence, for the corner of their avatar. It also tells who is here on a phone only. */
export function PresenceDot({ userId, status }: PresenceDotProps) {
  const isOnPhone = useChat(({ phone }) => status === 'online' && phone.includes(userId));
  const label = isOnPhone ? 'Online on phone' : PRESENCE_LABELS[status];
  return <StatusDot status={status} phone={isOnPhone} label={label} />;
}
