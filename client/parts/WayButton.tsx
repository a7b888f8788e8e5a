import type { ReactNode } from 'react';
import { counted } from '#core/format.ts';
import { useChat } from '#core/messages/chat.ts';
import { useSocial } from '#core/messages/social.ts';
import { unreadTotal } from '#core/messages/unread/unreadSums.ts';
import { unreadDirect, useIncomingRequests, withWaiting } from '#core/messages/waiting.ts';
import { useSettings } from '#core/settings/settings.ts';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { Count } from '#ui/marks/Count.tsx';
import styles from './wayButton.module.css';

type WayButtonProps = {
  readonly label: string;
  readonly icon: ReactNode;
  /** Whether the direct messages are out of sight here. */
  readonly isAway?: boolean;
  onClick(): void;
};

/**
 * Leads to another column on phones, which show one at a time. It counts the friend requests, and has a dot while messages
 * are unread elsewhere: nothing else on the screen would tell of them.
 */
export function WayButton({ label, icon, isAway = true, onClick }: WayButtonProps) {
  const requests = useIncomingRequests();
  const direct = useSocial(unreadDirect);
  const muted = useSettings(state => state.mutedChannels);
  const unread = useChat(state =>
    unreadTotal(state.unread, [...muted, state.activeId ?? ''], isAway ? direct : 0),
  );
  const hasDot = unread > 0;
  return (
    <IconButton
      label={withWaiting(label, 0, requests)}
      aria-description={hasDot ? counted(unread, 'unread message') : undefined}
      onClick={onClick}
    >
      {icon}
      <Count n={requests} />
      {hasDot && <i className={styles.dot} />}
    </IconButton>
  );
}
