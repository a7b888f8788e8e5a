import { useRoom } from '#core/navigation/room.ts';
import { listsOf, membersById } from '#core/servers/serverLists.ts';
import { useAuth } from '#core/session/auth.ts';
import { useVoice } from '#voice/stores/voice.ts';

/** Somebody who left one 3D room for another is taken into that as soon as they are in its voice channel. */
function enter() {
  const { channelId, channelName, serverId, roomTheme, connecting } = useVoice.getState();
  const { autoEnterChannelId, launch } = useRoom.getState();
  const userId = useAuth.getState().user?.id;
  if (!channelId || connecting || autoEnterChannelId === null || !userId) return;
  useRoom.setState({ autoEnterChannelId: null });
  if (autoEnterChannelId !== channelId || roomTheme === 'None' || roomTheme === 'Den') return;
  const usersById = membersById(listsOf(serverId).members ?? []);
  launch({ channelId, channelName: channelName ?? 'Voice', userId, roomTheme, usersById });
}

/** Gives the function that ends it. */
export const enterAwaitedRoom = (): (() => void) =>
  useVoice.subscribe((now, before) => {
    if (now.channelId !== before.channelId || now.connecting !== before.connecting) enter();
  });
