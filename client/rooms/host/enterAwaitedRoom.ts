import { useRoom } from '#core/navigation/room.ts';
import { getServerLists, membersById } from '#core/servers/serverLists.ts';
import { useAuth } from '#core/session/auth.ts';
import { useVoice } from '#voice/stores/voice.ts';

/** After a switch from one 3D room to another, opens the new room once its voice channel is joined. */
function enter() {
  const { channelId, channelName, serverId, roomTheme, connecting } = useVoice.getState();
  const { autoEnterChannelId, launch } = useRoom.getState();
  const userId = useAuth.getState().user?.id;
  if (!channelId || connecting || autoEnterChannelId === null || !userId) return;
  useRoom.setState({ autoEnterChannelId: null });
  if (autoEnterChannelId !== channelId || roomTheme === 'None' || roomTheme === 'Den') return;
  const usersById = membersById(getServerLists(serverId).members ?? []);
  launch({ channelId, channelName: channelName ?? 'Voice', userId, roomTheme, usersById });
}

/** Waits for the voice channel of the room that the user switched to. Returns a function that stops this. */
export const enterAwaitedRoom = (): (() => void) =>
  useVoice.subscribe((now, before) => {
    if (now.channelId !== before.channelId || now.connecting !== before.connecting) enter();
  });
