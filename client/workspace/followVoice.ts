import { combineStops } from '#core/listeners.ts';
import { useNavigation } from '#core/navigation/navigation.ts';
import { useRoom } from '#core/navigation/room.ts';
import { getServerLists, reloadLists, useServerLists } from '#core/servers/serverLists.ts';
import { useServers } from '#core/servers/servers.ts';
import { useVoice } from '#voice/stores/voice.ts';
import { type PendingJoin, useVoiceInvites } from '#voice/stores/voiceInvites.ts';

/** Opens the requested voice channel. Returns false if the server's list doesn't contain it. */
function openRequested({ serverId, channelId }: PendingJoin): boolean {
  if (!getServerLists(serverId).channels?.some(({ id }) => id === channelId)) return false;
  useRoom.getState().openTablet();
  const { homeView, selectedChannelId, showChannel } = useNavigation.getState();
  // If the channel's screen is already open, it joins by itself when it sees the request.
  const isScreenOpen =
    !homeView && selectedChannelId === channelId && useVoice.getState().channelId !== channelId;
  if (isScreenOpen) return true;
  useVoiceInvites.getState().clearPending();
  showChannel(channelId);
  return true;
}

/**
 * Opens a requested voice channel, for example from an invite. The channel may be newer than the loaded list, or deleted.
 */
async function openPendingJoin(request: PendingJoin): Promise<void> {
  const { clearPending } = useVoiceInvites.getState();
  const { serverId, channelId, activeOnly } = request;
  if (activeOnly && useVoice.getState().channelId !== channelId) return clearPending();
  const { servers, loaded, select } = useServers.getState();
  const isMember = !loaded || servers.some(({ id }) => id === serverId);
  if (isMember) {
    select(serverId);
    if (openRequested(request)) return;
    await reloadLists(serverId, 'channels');
    if (useVoiceInvites.getState().pendingJoin !== request || openRequested(request)) return;
  }
  clearPending();
  useVoice
    .getState()
    .showNotice('Could not open that voice channel. It may have been deleted, or you may not have access.');
}

/** Returns to a text channel if the user isn't in the open voice channel, because opening its screen would join it. */
function returnToTextChannel(): void {
  const { channels } = getServerLists(useServers.getState().currentId);
  const { selectedChannelId, selectValidChannel } = useNavigation.getState();
  if (channels && useVoice.getState().channelId !== selectedChannelId)
    selectValidChannel(channels.filter(({ type }) => type === 'Text'));
}

/**
 * Updates the name and theme of the channel that the user is in. If the channel or server has been deleted, leaves it, so
 * that no microphone stays on.
 */
function followChannel(): void {
  const { serverId, channelId, updateChannel, leave } = useVoice.getState();
  // A den has no server.
  if (serverId === null) return;
  const { servers, loaded } = useServers.getState();
  const { channels } = getServerLists(serverId);
  const channel = channels?.find(({ id }) => id === channelId);
  if ((loaded && !servers.some(({ id }) => id === serverId)) || (channels && !channel)) void leave();
  else if (channel) updateChannel(channel);
}

/** Keeps the open screen and the voice channel in sync. Returns a function that stops it. */
export const followVoice = (): (() => void) =>
  combineStops([
    useVoiceInvites.subscribe(({ pendingJoin }, before) => {
      if (pendingJoin && pendingJoin !== before.pendingJoin) void openPendingJoin(pendingJoin);
    }),
    useNavigation.subscribe((now, before) => {
      if (now.homeView && !before.homeView) returnToTextChannel();
    }),
    useServers.subscribe(followChannel),
    useServerLists.subscribe(followChannel),
    useVoice.subscribe(({ channelId }, before) => {
      if (channelId === before.channelId) return;
      // After a failed join, the channel's screen stays open to show the reason.
      if (before.channelId !== null && !before.connecting) returnToTextChannel();
      followChannel();
    }),
  ]);
