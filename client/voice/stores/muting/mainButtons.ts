import type { MuteState } from '../../talk/talkState.ts';
import { useCall } from '../call.ts';
import { useVoice } from '../voice.ts';

/**
 * Returns what a main button shows. During a call in a voice channel, the user is muted only if they are muted in both. Once the
 * other person has left the call, only the channel counts. While they are in neither, the voice store has the state in which they
 * will join the next channel.
 */
export function useMainButton(what: keyof MuteState): boolean {
  const isInCall = useCall(({ status }) => status === 'active');
  const isInChannel = useVoice(({ channelId }) => channelId !== null);
  const isOffInCall = useCall(state => state[what] || (state.otherLeft && isInChannel));
  const isOffInChannel = useVoice(state => state[what]);
  return isInCall ? isOffInCall && (isOffInChannel || !isInChannel) : isOffInChannel;
}

/** Handles a press on a main button: those next to the user's name, and the keyboard shortcuts. */
export function pressMainButton(what: keyof MuteState): void {
  const action = what === 'muted' ? 'toggleMute' : 'toggleDeafen';
  const call = useCall.getState();
  const channel = useVoice.getState();
  if (call.status !== 'active') channel[action]();
  else if (channel.channelId === null) call[action]();
  else {
    const isOff = (call[what] || call.otherLeft) && channel[what];
    // Unmutes only the call, because people in the channel must not hear what is said there.
    const talks = isOff && what === 'muted' && !call.otherLeft ? [call] : [call, channel];
    for (const talk of talks) if (talk[what] === isOff) talk[action]();
  }
}
