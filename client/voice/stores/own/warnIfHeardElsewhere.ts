import type { TalkKind } from '../../talk/talkState.ts';
import { useCall } from '../call.ts';
import { getChannelsElsewhere, useVoice } from '../voice.ts';
import { selfSilenced } from './muteState.ts';
import { readSharedMuteState } from './sharedMuteState.ts';

/**
 * True if the user is in a call or a voice channel in another window or device, and isn't muted there as
 * far as this browser knows.
 */
function isHeardElsewhere(): boolean {
  const isHeard = (talkKind: TalkKind, talkId: string) => !readSharedMuteState(talkKind, talkId)?.muted;
  const { status, elsewhere } = useCall.getState();
  if (status === 'idle' && elsewhere?.left === false && isHeard('direct', elsewhere.conversationId))
    return true;
  // The server lists the user's channels without their devices. So another device can only be recognised if
  // no channel was joined here.
  return useVoice.getState().channelId === null && getChannelsElsewhere().some(id => isHeard('voice', id));
}

/** Warns users who mute themselves here while another microphone is still open. Returns a function that stops this. */
export const warnIfHeardElsewhere = () =>
  selfSilenced.add(() => {
    if (!isHeardElsewhere()) return;
    useVoice
      .getState()
      .showNotice('You can still be heard in another window or on another device. Mute yourself there too.');
  });
