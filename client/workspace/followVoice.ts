import { together } from '#core/listeners.ts';
import { useNavigation } from '#core/navigation/navigation.ts';
import { useRoom } from '#core/navigation/room.ts';
import { listsOf, useServerLists } from '#core/servers/serverLists.ts';
import { useServers } from '#core/servers/servers.ts';
import { reasonToGo } from '#voice/stores/reasonToGo.ts';
import { useVoice } from '#voice/stores/voice.ts';
import { useVoiceInvites } from '#voice/stores/voiceInvites.ts';

/** Opens the voice channel that an invitation, say, leads to, as soon as its server's channels are known. */
function openPending(): void {
  const { pendingJoin, clearPending } = useVoiceInvites.getState();
  if (!pendingJoin) return;
  const { serverId, channelId, activeOnly } = pendingJoin;
  const voice = useVoice.getState();
  if (activeOnly && (voice.channelId !== channelId || voice.serverId !== serverId)) {
    clearPending();
    return;
  }
  const { currentId } = useServers.getState();
  if (currentId !== serverId || !listsOf(serverId).channels?.some(({ id }) => id === channelId)) return;
  useRoom.getState().openTablet();
  const { homeView, selectedChannelId, showChannel } = useNavigation.getState();
  // The channel's screen is there already, and joins when it sees this.
  if (!homeView && selectedChannelId === channelId && voice.channelId !== channelId) return;
  clearPending();
  showChannel(channelId);
}

/**
 * Keeps to the channel as it is now: another theme holds at once for those who sit in it, and a channel or server that is
 * gone leaves nobody behind with an open microphone.
 */
function followChannel(): void {
  const voice = useVoice.getState();
  const reason = reasonToGo(voice);
  if (reason) {
    void voice.putOut(reason);
    return;
  }
  const channel = listsOf(voice.serverId).channels?.find(({ id }) => id === voice.channelId);
  if (channel) voice.setRoomTheme(channel.roomTheme);
}

/** Keeps the workspace and the voice channel in step. Gives the function that ends it. */
export const followVoice = (): (() => void) =>
  together([
    useVoiceInvites.subscribe(openPending),
    useServers.subscribe(() => {
      openPending();
      followChannel();
    }),
    useServerLists.subscribe(() => {
      openPending();
      followChannel();
    }),
    useVoice.subscribe(({ channelId }, before) => {
      if (channelId === before.channelId) return;
      openPending();
      followChannel();
    }),
  ]);
