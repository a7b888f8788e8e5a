/*
 * Shows a menu for one channel at the given point, where the user can mark it as read and mute or
 * unmute it.
 */
import { Bell, BellOff, CheckCheck } from 'lucide-react';
import { useChat } from '#core/messages/chat.ts';
import type { ScreenProps } from '#core/navigation/screens.ts';
import { useSettings } from '#core/settings/settings.ts';
import { Menu, MenuItem } from '#ui/layers/Menu.tsx';

type ChannelMenuProps = ScreenProps['channelMenu'];

export default function ChannelMenu({ x, y, channelId, name, onClose }: ChannelMenuProps) {
  // A channel without an entry has nothing unread. The selector returns a boolean, so a count that
  // goes from 3 to 4 doesn't render the menu again.
  const isUnread = useChat(state => (state.unread[channelId] ?? 0) > 0);
  const isMuted = useSettings(state => state.mutedChannels.includes(channelId));
  const { toggleMuteChannel } = useSettings.getState();
  return (
    <Menu shielding at={{ x, y }} label={name} onClose={onClose}>
      <MenuItem
        icon={<CheckCheck />}
        disabled={!isUnread}
        onClick={() => useChat.getState().markChannelAsRead(channelId)}
      >
        Mark as read
      </MenuItem>
      <MenuItem icon={isMuted ? <Bell /> : <BellOff />} onClick={() => toggleMuteChannel(channelId)}>
        {isMuted ? 'Unmute channel' : 'Mute channel'}
      </MenuItem>
    </Menu>
  );
}
