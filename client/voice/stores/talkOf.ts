import { type StoreApi, useStore } from 'zustand';
import type { KeybindActionId } from '#core/settings/keybinds.ts';
import type { TalkActions, TalkKind, TalkState } from '../talk/talkState.ts';
import { useCall } from './call.ts';
import { useVoice } from './voice.ts';

type Talk = TalkState & TalkActions;

const TALKS: Readonly<Record<TalkKind, Pick<StoreApi<Talk>, 'getState' | 'getInitialState' | 'subscribe'>>> =
  { direct: useCall, voice: useVoice };

/** Returns the direct call or the voice channel, for everything that works the same in both. */
export const getTalk = (talkKind: TalkKind): Talk => TALKS[talkKind].getState();

/** Returns part of the talk for a view, which renders again only when that part changes. */
export const useTalk = <Value>(talkKind: TalkKind, select: (talk: Talk) => Value): Value =>
  useStore(TALKS[talkKind], select);

/** Calls `changed` whenever the talk changes. Returns a function that unsubscribes. */
export const followTalk = (talkKind: TalkKind, changed: () => void) => TALKS[talkKind].subscribe(changed);

/**
 * Returns the talk's id if the action would turn on a microphone, camera or screen there, or else null. Ordinary typing
 * must not trigger such an action.
 */
export function getTalkIdIfOpening(talkKind: TalkKind, action: KeybindActionId): string | null {
  const talk = getTalk(talkKind);
  const isOpening =
    (action === 'toggleMute' && talk.muted) ||
    (action === 'toggleCamera' && !talk.cameraOn && !talk.cameraOpening) ||
    (action === 'toggleScreen' && !talk.screenOn);
  if (!isOpening) return null;
  return talkKind === 'voice' ? useVoice.getState().channelId : useCall.getState().conversationId;
}
