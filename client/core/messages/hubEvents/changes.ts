import { ignoreFailure } from '../../async.ts';
import type { ChatHub } from '../../hub/chatHub.ts';
import { useServers } from '../../servers/servers.ts';
import { useAuth } from '../../session/auth.ts';
import { sounds } from '../../sounds/sounds.ts';
import { raise } from '../../windowEvents.ts';
import type { ChatParts } from '../chatState.ts';

/** The server says only that something changed. Whoever shows it loads it again when its counter has risen. */
export function hearChanges(hub: ChatHub, { get, set }: ChatParts): void {
  const membersChanged = () => set({ membersVersion: get().membersVersion + 1 });
  /** Nobody could ever read what was unread in a channel that is gone. */
  const forgetGoneChannels = () => void get().seedUnread();

  hub.on('DirectoryChanged', () => set({ directoryVersion: get().directoryVersion + 1 }));
  hub.on('ChannelsChanged', () => {
    set({ channelsVersion: get().channelsVersion + 1 });
    forgetGoneChannels();
  });
  hub.on('RolesChanged', membersChanged);
  hub.on('MembersChanged', () => {
    membersChanged();
    sounds.notify();
  });
  hub.on('CharacterChanged', userId => {
    membersChanged();
    if (userId === useAuth.getState().user?.id) raise('quorvel:character-refresh');
  });
  hub.on('ServersChanged', () => {
    ignoreFailure(useServers.getState().load(), 'the next resync loads the list');
    forgetGoneChannels();
  });
  hub.on('AnnouncementChanged', () => void raise('quorvel:announcement'));
}
