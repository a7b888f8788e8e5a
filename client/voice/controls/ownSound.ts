import type { CallSession } from '../callFocus.ts';
import { useCall } from '../stores/call.ts';
import { talkOf } from '../stores/talkOf.ts';
import { useVoice } from '../stores/voice.ts';

type OwnSound = 'muted' | 'deafened';

/**
 * What muting at one's own name is for: the voice channel, the call, or both. Without either it is the channel that one
 * joins next. The first tells the state that is shown.
 */
function talksNow(): readonly [CallSession, ...CallSession[]] {
  const isInCall = useCall.getState().status === 'active';
  if (useVoice.getState().channelId === null) return [isInCall ? 'direct' : 'voice'];
  return isInCall ? ['voice', 'direct'] : ['voice'];
}

/** Turns what is shown into its opposite, everywhere: what was that way already stays, so that no microphone opens. */
export function toggleOwnSound(what: OwnSound): void {
  const talks = talksNow();
  const wanted = !talkOf(talks[0])[what];
  for (const session of talks) {
    const talk = talkOf(session);
    if (talk[what] === wanted) continue;
    if (what === 'muted') talk.toggleMute();
    else talk.toggleDeafen();
  }
}

export function useOwnSound(what: OwnSound): boolean {
  const inVoice = useVoice(state => state.channelId !== null);
  const inChannel = useVoice(state => state[what]);
  const inCall = useCall(state => (state.status === 'active' ? state[what] : null));
  return inVoice ? inChannel : (inCall ?? inChannel);
}
