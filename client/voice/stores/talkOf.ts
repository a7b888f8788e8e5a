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

/** Returns the direct call or the voice channel, for everything that works the same in both. */
export const getTalk = (session: CallSession): Talk => TALKS[session].getState();

/** Returns part of the talk for a view, which renders again only when that part changes. */
export const useTalk = <Value>(session: CallSession, select: (talk: Talk) => Value): Value =>
  useStore(TALKS[session], select);

/** Calls `changed` on every change of the talk. Returns a function that stops it. */
export const followTalk = (session: CallSession, changed: () => void) => TALKS[session].subscribe(changed);

/**
 * Returns the talk's id if the action would turn on a microphone, camera or screen there, or else null. Ordinary typing
 * must not trigger such an action.
 */
export function getTalkIdIfOpening(
  session: CallSession,
  action: KeybindActionId,
  talk: Pick<TalkState, 'muted' | 'cameraOn' | 'cameraOpening' | 'screenOn'> = getTalk(session),
): string | null {
  const isOpening =
    (action === 'toggleMute' && talk.muted) ||
    (action === 'toggleCamera' && !talk.cameraOn && !talk.cameraOpening) ||
    (action === 'toggleScreen' && !talk.screenOn);
  if (!isOpening) return null;
  return session === 'voice' ? useVoice.getState().channelId : useCall.getState().conversationId;
}
