import { useShallow } from 'zustand/react/shallow';
import { useAuth } from '#core/session/auth.ts';
import { useVoice } from '../stores/voice.ts';
import { isHeardSpeaking } from '../talk/talkState.ts';

const UNKNOWN = { speaking: false, muted: false, deafened: false, flashing: false };

/**
 * Returns whether someone in a voice channel is speaking, muted, deafened or playing a soundboard sound. All are false if
 * the user isn't in that channel.
 */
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
        // True if their soundboard sound has just started.
        flashing: voice.soundUsers[userId] ?? false,
      };
    }),
  );
}
