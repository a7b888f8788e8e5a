import { combineStops } from '#core/listeners.ts';
import { useNavigation } from '#core/navigation/navigation.ts';
import { registerVoice, type VoiceControls } from '#core/navigation/voice.ts';
import { useDirectCalls } from '#core/people/directCalls.ts';
import { useSettings } from '#core/settings/settings.ts';
import type { TalkKind } from '../talk/talkState.ts';
import { isCallCovering, useCall } from './call.ts';
import type { CallState } from './callState.ts';
import { pressMainButton } from './muting/mainButtons.ts';
import { getTalk, isOpening } from './talkOf.ts';
import { useVoice } from './voice.ts';
import { useVoiceInvites } from './voiceInvites.ts';

function getControls(talkKind: TalkKind, disconnect: () => Promise<void>): VoiceControls {
  const { toggleCamera, toggleScreen } = getTalk(talkKind);
  return {
    toggleMute: () => pressMainButton('muted'),
    toggleDeafen: () => pressMainButton('deafened'),
    toggleCamera,
    toggleScreen,
    disconnect,
    isOpening: action => isOpening(action, getTalk(talkKind)),
  };
}

const getDirectCalls = (call: CallState) => ({
  busy: call.status !== 'idle',
  running: call.status === 'active',
  covering: isCallCovering(call),
});

/** Applies a new microphone or noise suppression setting to current talks, even if it was changed in another window. */
const followMicrophone = () =>
  useSettings.subscribe((now, before) => {
    if (now.inputDeviceId === before.inputDeviceId && now.noiseSuppression === before.noiseSuppression)
      return;
    for (const talk of [useVoice, useCall]) talk.getState().changeInputDevice();
  });

/** Starts calls, voice channels and invites. Returns a function that stops them and ends every talk. */
export function startVoice(): () => void {
  registerVoice({
    joinedChannelId: () => useVoice.getState().channelId,
    channelControls() {
      const { channelId, leave } = useVoice.getState();
      // While a call fills the workspace, the controls belong to the call.
      return channelId === null || isCallCovering(useCall.getState()) ? null : getControls('voice', leave);
    },
    callControls() {
      const { status, endCall } = useCall.getState();
      return status === 'active' ? getControls('direct', endCall) : null;
    },
  });
  useDirectCalls.setState({
    ...getDirectCalls(useCall.getState()),
    start: ({ conversationId, other, video }) =>
      void useCall.getState().startCall(conversationId, other, video),
  });
  return combineStops([
    // Stopped first, because the parts below still need to see how the talks end.
    useCall.getState().start(),
    useVoice.getState().start(),
    useCall.subscribe((call, before) => {
      if (call.status !== before.status || isCallCovering(call) !== isCallCovering(before))
        useDirectCalls.setState(getDirectCalls(call));
      // A drawer would cover the other person's video and the button to hang up, no matter who called.
      if (call.status === 'active' && before.status !== 'active') useNavigation.getState().closeDrawers();
    }),
    useVoiceInvites.getState().start(),
    followMicrophone(),
  ]);
}
