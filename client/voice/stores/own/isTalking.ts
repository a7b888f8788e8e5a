import { useCall } from '../call.ts';
import { useVoice } from '../voice.ts';

/** True if this page is in a voice channel or a call, even if the call is only ringing. */
export const isTalking = (): boolean =>
  useVoice.getState().channelId !== null || useCall.getState().status !== 'idle';
