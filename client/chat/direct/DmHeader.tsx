import { X } from 'lucide-react';
import type { ReactNode } from 'react';
import type { PublicUser } from '#contract/people/session.ts';
import { PRESENCE_LABELS, usePresenceStatus } from '#core/people/presence.ts';
import { AvatarWithPresence } from '#parts/AvatarWithPresence.tsx';
import { ProfileHover } from '#parts/profile/ProfileHover.tsx';
import { IconButton } from '#ui/controls/IconButton.tsx';
import styles from './direct.module.css';

export interface DmHeaderProps {
  readonly conversationId: string;
  readonly other: PublicUser;
  /** Stands before the person's name, such as the way back on phones. */
  readonly lead?: ReactNode;
  /** Given where the conversation lies beside a call. */
  onClose?(): void;
}

/** Who it is, and what one can do together. */
export function DmHeader({ other, lead, onClose }: DmHeaderProps) {
  const status = usePresenceStatus(other);
  return (
    <header className="colhead">
      {lead}
      {onClose ? (
        <h1 className="h grow">Chat</h1>
      ) : (
        <ProfileHover person={other} className={styles.person}>
          <AvatarWithPresence person={other} status={status} size={36} />
          <span className="grow">
            <b className="h cut">{other.displayName}</b>
            <small className="cut">
              {[PRESENCE_LABELS[status], other.customStatus].filter(Boolean).join(' · ')}
            </small>
          </span>
        </ProfileHover>
      )}
      <span className="grow" />
      {onClose && (
        <IconButton label="Close chat" onClick={onClose}>
          <X />
        </IconButton>
      )}
    </header>
  );
}
