import { together } from '#core/listeners.ts';
import { useNavigation } from '#core/navigation/navigation.ts';
import { useDirectCalls } from '#core/people/directCalls.ts';
import { useSettings } from '#core/settings/settings.ts';
import { registerVoice, type VoiceControls } from '#core/voiceLink.ts';
import type { CallSession } from '../callFocus.ts';
import { isCallCovering, useCall } from './call.ts';
import type { CallState } from './callState.ts';
import { followHeardElsewhere } from './own/heardElsewhere.ts';
import { followOwnRights } from './own/ownRights.ts';
import { ownSound, toggleOwnSound } from './own/ownSound.ts';
import { opensIn, talkOf } from './talkOf.ts';
import { tellClosed } from './tellClosed.ts';
import { useVoice } from './voice.ts';
import { useVoiceInvites } from './voiceInvites.ts';

/** Mute and deafen do what the buttons at the user's own name do: in a call and a channel, both. */
const soundControls = {
  toggleMute: () => toggleOwnSound('muted'),
  toggleDeafen: () => toggleOwnSound('deafened'),
};
const opensBy =
  (session: CallSession): VoiceControls['opens'] =>
  action =>
    opensIn(session, action, { ...talkOf(session), ...ownSound() });

const shownOf = (call: CallState) => ({ busy: call.status !== 'idle', covering: isCallCovering(call) });

/** Another microphone, or another treatment of it, chosen in this window or another: talks are heard through it at once. */
const followMicrophone = () =>
  useSettings.subscribe((now, before) => {
    if (now.inputDeviceId === before.inputDeviceId && now.noiseSuppression === before.noiseSuppression)
      return;
    for (const talk of [useVoice, useCall]) talk.getState().changeInputDevice();
  });

/** Hears of calls, voice channels and invites from now on. Gives the function that ends it, and every talk with it. */
export function startVoice(): () => void {
  registerVoice({
    joinedChannelId: () => useVoice.getState().channelId,
    channelControls() {
      const { channelId, leave, ...controls } = useVoice.getState();
      // Who sees nothing but a call steers that.
      if (channelId === null || isCallCovering(useCall.getState())) return null;
      return { ...controls, ...soundControls, opens: opensBy('voice'), disconnect: () => void leave() };
    },
    callControls() {
      const { status, endCall, ...controls } = useCall.getState();
      if (status !== 'active') return null;
      return { ...controls, ...soundControls, opens: opensBy('direct'), disconnect: () => void endCall() };
    },
  });
  useDirectCalls.setState({
    ...shownOf(useCall.getState()),
    start: ({ conversationId, other, video }) =>
      void useCall.getState().startCall(conversationId, other, video),
  });
  return together([
    // First to end: the parts below still hear how the talks end.
    useCall.getState().start(),
    useVoice.getState().start(),
    useCall.subscribe((call, before) => {
      if (call.status !== before.status || isCallCovering(call) !== isCallCovering(before))
        useDirectCalls.setState(shownOf(call));
      // It would lie over the other one's picture and the way to hang up, whoever of the two has called.
      if (call.status === 'active' && before.status !== 'active') useNavigation.getState().closeDrawers();
    }),
    useVoiceInvites.getState().start(),
    followMicrophone(),
    followOwnRights(),
    followHeardElsewhere(),
    tellClosed(),
  ]);
}
