/*
 * Draws the row of a text channel, with its unread count and a button that mutes it. The row's
 * click, menu and current mark come from `useChannelRow`, while the count and the muted state are
 * read here by channel id.
 */
import { Bell, BellOff, Hash } from 'lucide-react';
import { memo } from 'react';
import type { Channel } from '#contract/places/servers.ts';
import { useChat } from '#core/messages/chat.ts';
import { useSettings } from '#core/settings/settings.ts';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { Count } from '#ui/marks/Count.tsx';
import { RowItem } from '#ui/rows/RowItem.tsx';
import styles from './channels.module.css';
import { useChannelRow } from './useChannelRow.ts';

export const TextChannel = memo(function TextChannel({ channel }: { channel: Channel }) {
  const { id, name } = channel;
  const row = useChannelRow(channel);
  const isMuted = useSettings(state => state.mutedChannels.includes(id));
  // Muting hides the count but doesn't clear it in the store: 5 unread messages show as 0 while
  // the channel is muted. The row's `unread` prop follows the same number.
  const unread = useChat(state => (isMuted ? 0 : (state.unread[id] ?? 0)));
  return (
    <div className={styles.row}>
      <RowItem {...row} icon={<Hash />} end={<Count n={unread} />} unread={unread > 0} muted={isMuted}>
        {name}
      </RowItem>
      <IconButton
        label={isMuted ? 'Unmute channel' : 'Mute channel'}
        aria-description={name}
        className={isMuted ? styles.muted : styles.mute}
        onClick={() => useSettings.getState().toggleMuteChannel(id)}
      >
        {isMuted ? <BellOff className="icon-small" /> : <Bell className="icon-small" />}
      </IconButton>
    </div>
  );
});
