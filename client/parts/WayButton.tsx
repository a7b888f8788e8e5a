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
  /** True if direct messages aren't visible on this screen. */
  readonly isAway?: boolean;
  onClick(): void;
};

/**
 * Opens another column on phones, which show one at a time. It also shows the number of friend requests, and a dot if there
 * are unread messages elsewhere. Nothing else on the screen would show them.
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
