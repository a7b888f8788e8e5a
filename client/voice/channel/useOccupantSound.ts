import { useShallow } from 'zustand/react/shallow';
import { useAuth } from '#core/session/auth.ts';
import { useVoice } from '../stores/voice.ts';
import { isHeardSpeaking } from '../talk/talkState.ts';

const UNKNOWN = { speaking: false, muted: false, deafened: false, flashing: false };

/** How somebody in a voice channel sounds right now. Only known of the channel that the user is in. */
export function useOccupantSound(channelId: string, userId: string): typeof UNKNOWN {
  const isSelf = useAuth(state => state.user?.id === userId);
  return useVoice(
    useShallow(voice => {
      if (voice.channelId !== channelId) return UNKNOWN;
      const peers = Object.values(voice.peers).filter(peer => peer.userId === userId);
      const connections = isSelf ? [voice] : peers;
      return {
        speaking: isSelf ? voice.speaking : peers.some(isHeardSpeaking),
        muted: connections.some(({ muted }) => muted),
        deafened: connections.some(({ deafened }) => deafened),
        // A sound of the soundboard that they play.
        flashing: voice.soundUsers[userId] ?? false,
      };
    }),
  );
}
