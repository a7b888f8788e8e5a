import { useRoom } from '#core/navigation/room.ts';
import { useVoice } from '#voice/stores/voice.ts';

function enter() {
  const { channelId, roomTheme, connecting } = useVoice.getState();
  const { autoEnterChannelId, launch } = useRoom.getState();
  if (!channelId || connecting || autoEnterChannelId === null) return;
  useRoom.setState({ autoEnterChannelId: null });
  if (autoEnterChannelId === channelId && roomTheme !== 'None' && roomTheme !== 'Den') launch(channelId);
}

/**
 * Waits until the voice channel of the room that the user switched to has been joined, then enters the room. Returns a
 * function that unsubscribes.
 */
export const enterAwaitedRoom = (): (() => void) =>
  useVoice.subscribe((now, before) => {
    if (now.channelId !== before.channelId || now.connecting !== before.connecting) enter();
  });
