import { useCall } from '../call.ts';
import { useVoice } from '../voice.ts';

/** Whether this page is in a voice channel, or in a call, also one that only rings. */
export const isTalking = (): boolean =>
  useVoice.getState().channelId !== null || useCall.getState().status !== 'idle';
