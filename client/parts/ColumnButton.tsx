import type { ReactNode } from 'react';
import { useChat } from '#core/messages/chat.ts';
import { useSocial } from '#core/messages/social.ts';
import { countUnreadTotal } from '#core/messages/unread/unreadSums.ts';
import { addWaitingCount, countUnreadDirect, useIncomingRequests } from '#core/messages/waitingCounts.ts';
import { useSettings } from '#core/settings/settings.ts';
import { formatCount } from '#core/text/format.ts';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { Count } from '#ui/marks/Count.tsx';
import styles from './columnButton.module.css';

type ColumnButtonProps = {
  readonly label: string;
  readonly icon: ReactNode;
  /** True if direct messages aren't visible on this screen. */
  readonly isAway?: boolean;
  onClick(): void;
};

/**
 * Opens another column on phones, which show one column at a time. The badge shows the number of friend requests, and a dot
 * if there are unread messages elsewhere, because nothing else on the screen shows them.
 */
export function ColumnButton({ label, icon, isAway = true, onClick }: ColumnButtonProps) {
  const requests = useIncomingRequests();
  const direct = useSocial(countUnreadDirect);
  const muted = useSettings(state => state.mutedChannels);
  const unread = useChat(state =>
    countUnreadTotal(state.unread, [...muted, state.activeId ?? ''], isAway ? direct : 0),
  );
  const hasDot = unread > 0;
  return (
    <IconButton
      label={addWaitingCount(label, 0, requests)}
      aria-description={hasDot ? formatCount(unread, 'unread message') : undefined}
      onClick={onClick}
    >
      {icon}
      <Count n={requests} />
      {hasDot && <i className={styles.dot} />}
    </IconButton>
  );
}
