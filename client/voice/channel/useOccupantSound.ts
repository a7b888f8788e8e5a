import { useShallow } from 'zustand/react/shallow';
import { useAuth } from '#core/session/auth.ts';
import { useVoice } from '../stores/voice.ts';

const UNKNOWN = { speaking: false, muted: false, deafened: false, flashing: false };

/** How somebody in a voice channel sounds right now. Only known of the channel that the user is in. */
export function useOccupantSound(channelId: string, userId: string): typeof UNKNOWN {
  const isSelf = useAuth(state => state.user?.id === userId);
  return useVoice(
    useShallow(voice => {
      if (voice.channelId !== channelId) return UNKNOWN;
      const connections = isSelf
        ? [voice]
        : Object.values(voice.peers).filter(peer => peer.userId === userId);
      return {
        speaking: connections.some(({ speaking }) => speaking),
        muted: connections.some(({ muted }) => muted),
        deafened: connections.some(({ deafened }) => deafened),
        // A sound of the soundboard that they play.
        flashing: voice.soundUsers[userId] ?? false,
      };
    }),
  );
}
