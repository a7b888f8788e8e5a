import { together } from '#core/listeners.ts';
import { useDirectCalls } from '#core/people/directCalls.ts';
import { registerVoice } from '#core/voiceLink.ts';
import { useCall } from './call.ts';
import { useVoice } from './voice.ts';
import { useVoiceInvites } from './voiceInvites.ts';

/** Hears of calls, voice channels and invites from now on. Gives the function that ends it. */
export function startVoice(): () => void {
  registerVoice({
    joinedChannelId: () => useVoice.getState().channelId,
    channelControls() {
      const { channelId, leave, ...controls } = useVoice.getState();
      return channelId === null ? null : { ...controls, disconnect: () => void leave() };
    },
    callControls() {
      const { status, endCall, ...controls } = useCall.getState();
      return status === 'active' ? { ...controls, disconnect: () => void endCall() } : null;
    },
    refreshElsewhere: () => void useCall.getState().refreshElsewhere(),
  });
  useDirectCalls.setState({
    busy: useCall.getState().status !== 'idle',
    start: ({ conversationId, other, video }) =>
      void useCall.getState().startCall(conversationId, other, video),
  });
  return together([
    useCall.subscribe(({ status }, before) => {
      if (status !== before.status) useDirectCalls.setState({ busy: status !== 'idle' });
    }),
    useCall.getState().start(),
    useVoice.getState().start(),
    useVoiceInvites.getState().start(),
  ]);
}
