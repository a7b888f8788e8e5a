import { type StoreApi, useStore } from 'zustand';
import type { KeybindActionId } from '#core/settings/keybinds.ts';
import type { CallSession } from '../callFocus.ts';
import type { TalkActions, TalkState } from '../talk/talkState.ts';
import { useCall } from './call.ts';
import { useVoice } from './voice.ts';

type Talk = TalkState & TalkActions;

const TALKS: Readonly<
  Record<CallSession, Pick<StoreApi<Talk>, 'getState' | 'getInitialState' | 'subscribe'>>
> = { direct: useCall, voice: useVoice };

/** The direct call or the voice channel, for what is the same in both. */
export const talkOf = (session: CallSession): Talk => TALKS[session].getState();

/** The same for a view, which renders anew only when what it selects changes. */
export const useTalk = <Value>(session: CallSession, select: (talk: Talk) => Value): Value =>
  useStore(TALKS[session], select);

/** Calls back at every change of the talk. Gives the function that ends it. */
export const followTalk = (session: CallSession, changed: () => void) => TALKS[session].subscribe(changed);

/**
 * Names the talk if the action would open a microphone, a camera or a screen there: a key for it must not be one that was
 * only typed.
 */
export function opensIn(
  session: CallSession,
  action: KeybindActionId,
  talk: Pick<TalkState, 'muted' | 'cameraOn' | 'cameraOpening' | 'screenOn'> = talkOf(session),
): string | null {
  const isOpening =
    (action === 'toggleMute' && talk.muted) ||
    (action === 'toggleCamera' && !talk.cameraOn && !talk.cameraOpening) ||
    (action === 'toggleScreen' && !talk.screenOn);
  if (!isOpening) return null;
  return session === 'voice' ? useVoice.getState().channelId : useCall.getState().conversationId;
}
