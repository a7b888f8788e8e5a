import { useRoom } from '#core/navigation/room.ts';
import { useVoice } from '#voice/stores/voice.ts';

/** After a switch from one 3D room to another, opens the new room once its voice channel is joined. */
function enter() {
  const { channelId, roomTheme, connecting } = useVoice.getState();
  const { autoEnterChannelId, launch } = useRoom.getState();
  if (!channelId || connecting || autoEnterChannelId === null) return;
  useRoom.setState({ autoEnterChannelId: null });
  if (autoEnterChannelId === channelId && roomTheme !== 'None' && roomTheme !== 'Den') launch(channelId);
}

/** Waits for the voice channel of the room that the user switched to. Returns a function that stops this. */
export const enterAwaitedRoom = (): (() => void) =>
  useVoice.subscribe((now, before) => {
    if (now.channelId !== before.channelId || now.connecting !== before.connecting) enter();
  });
