import { useVoicePresence } from '#core/people/voicePresence.ts';
import { useAuth } from '#core/session/auth.ts';
import type { OwnSound } from '../../talk/talkState.ts';
import { useCall } from '../call.ts';
import { useVoice } from '../voice.ts';
import { isTalking } from './isTalking.ts';
import { ownSound, toggleOwnSound } from './ownSound.ts';

/** The user's other window or device is in a call or a voice channel. */
function isTalkingElsewhere(): boolean {
  const userId = useAuth.getState().user?.id ?? '';
  const { elsewhere } = useCall.getState();
  const { leaving } = useVoice.getState();
  const isInChannel = Object.entries(useVoicePresence.getState().users).some(
    ([channelId, userIds]) => userIds.includes(userId) && !leaving.includes(channelId),
  );
  return isInChannel || elsewhere?.left === false;
}

/** What the buttons at the user's own name do. Nobody shall think themselves muted while another microphone is open. */
export function pressOwnSound(what: keyof OwnSound): void {
  toggleOwnSound(what);
  if (!ownSound()[what] || isTalking() || !isTalkingElsewhere()) return;
  useVoice
    .getState()
    .showNotice('You are talking in another window or on another device. Mute yourself there.');
}
