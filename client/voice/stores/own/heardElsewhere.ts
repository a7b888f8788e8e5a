import type { CallSession } from '../../callFocus.ts';
import { useCall } from '../call.ts';
import { channelsElsewhere, useVoice } from '../voice.ts';
import { soundTurnedOff } from './ownSound.ts';
import { readMark } from './soundMark.ts';

/** The user's other window or device is in a call or a voice channel, and not muted there as far as this browser knows. */
function isHeardElsewhere(): boolean {
  const isHeard = (session: CallSession, talkId: string) => !readMark(session, talkId)?.muted;
  const { status, elsewhere } = useCall.getState();
  if (status === 'idle' && elsewhere?.left === false && isHeard('direct', elsewhere.conversationId))
    return true;
  // The server has the user in the channel that was joined here, too.
  return useVoice.getState().channelId === null && channelsElsewhere().some(id => isHeard('voice', id));
}

/** Nobody shall think themselves muted while another microphone is open. Gives the function that ends it. */
export const followHeardElsewhere = () =>
  soundTurnedOff.add(() => {
    if (!isHeardElsewhere()) return;
    useVoice
      .getState()
      .showNotice('You are talking in another window or on another device. Mute yourself there.');
  });
