import type { OwnSound } from '../../talk/talkState.ts';
import { useCall } from '../call.ts';
import { channelsElsewhere, useVoice } from '../voice.ts';
import { isTalking } from './isTalking.ts';
import { ownSound, toggleOwnSound } from './ownSound.ts';

/** The user's other window or device is in a call or a voice channel. */
const isTalkingElsewhere = (): boolean =>
  channelsElsewhere().length > 0 || useCall.getState().elsewhere?.left === false;

/** What the buttons at the user's own name do. Nobody shall think themselves muted while another microphone is open. */
export function pressOwnSound(what: keyof OwnSound): void {
  toggleOwnSound(what);
  if (!ownSound()[what] || isTalking() || !isTalkingElsewhere()) return;
  useVoice
    .getState()
    .showNotice('You are talking in another window or on another device. Mute yourself there.');
}
