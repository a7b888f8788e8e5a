/*
 * Shows a menu for one server at the point given by `x` and `y`. The text channels of that server
 * are the basis for two actions: marking as read covers the unread ones, and muting covers them
 * all as a group. Both work on ids derived again at each render from the server list, the chat
 * store and the settings store. The actions that open a dialog for settings or events show the
 * server first.
 */
import { Bell, BellOff, CalendarPlus, CheckCheck, Settings, UserPlus } from 'lucide-react';
import { useChat } from '#core/messages/chat.ts';
import { showInviteCode } from '#core/navigation/inviteCode.ts';
import { useNavigation } from '#core/navigation/navigation.ts';
import { openDialog, type ScreenProps } from '#core/navigation/screens.ts';
import { useServerList } from '#core/servers/serverLists.ts';
import { useServers } from '#core/servers/servers.ts';
import { useSettings } from '#core/settings/settings.ts';
import { Menu, MenuItem } from '#ui/layers/Menu.tsx';

type ServerMenuProps = ScreenProps['serverMenu'];

export default function ServerMenu({ x, y, serverId, onClose }: ServerMenuProps) {
  // The fallback covers a server that is not, or no longer, in the store's list.
  const name = useServers(({ servers }) => servers.find(({ id }) => id === serverId)?.name ?? 'Server');
  // An absent list counts as empty, which disables both "Mark as Read" and the mute item.
  const channels = useServerList(serverId, 'channels') ?? [];
  const channelIds = channels.filter(({ type }) => type === 'Text').map(({ id }) => id);
  const unread = useChat(state => state.unread);
  const muted = useSettings(state => state.mutedChannels);
  const unreadIds = channelIds.filter(id => unread[id]);
  const unmutedIds = channelIds.filter(id => !muted.includes(id));
  // The length check matters: without text channels, `unmutedIds` is empty too, and the menu would
  // offer to unmute a server where nothing is muted.
  const isMuted = channelIds.length > 0 && unmutedIds.length === 0;

  const markAsRead = () => {
    for (const id of unreadIds) void useChat.getState().markChannelAsRead(id);
  };
  const toggleMute = () => {
    // The call flips a channel, so only channels that need a change may get it. With channels a, b
    // and c where b is muted, the first click flips a and c, which mutes all three. The next click
    // flips all three back. Flipping all of them the first time would unmute b.
    for (const id of isMuted ? channelIds : unmutedIds) useSettings.getState().toggleMuteChannel(id);
  };
  const openSettings = () => {
    useNavigation.getState().showServer(serverId);
    openDialog('serverSettings', { serverId, page: 'overview' });
  };
  const createEvent = () => {
    // `openDialog` gets no server id here, so showing the server first is what ties the dialog to
    // it.
    useNavigation.getState().showServer(serverId);
    openDialog('events');
  };
  return (
    <Menu shielding at={{ x, y }} label={name} onClose={onClose}>
      <div className="section-label">
        <span className="truncate">{name}</span>
      </div>
      <MenuItem icon={<CheckCheck />} disabled={unreadIds.length === 0} onClick={markAsRead}>
        Mark as Read
      </MenuItem>
      <hr />
      <MenuItem icon={<UserPlus />} onClick={() => showInviteCode(serverId)}>
        Invite People
      </MenuItem>
      <MenuItem
        icon={isMuted ? <Bell /> : <BellOff />}
        disabled={channelIds.length === 0}
        onClick={toggleMute}
      >
        {isMuted ? 'Unmute Server' : 'Mute Server'}
      </MenuItem>
      <hr />
      <MenuItem icon={<Settings />} onClick={openSettings}>
        Server Settings
      </MenuItem>
      <MenuItem icon={<CalendarPlus />} onClick={createEvent}>
        Create Event
      </MenuItem>
    </Menu>
  );
}
