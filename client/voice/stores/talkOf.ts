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

/** True if this page is in a voice channel or a call, even if the call is only ringing. */
export const isTalking = (): boolean =>
  useVoice.getState().channelId !== null || useCall.getState().status !== 'idle';

/** True if the action would turn on a microphone, a camera or a shared screen. */
export const isOpening = (
  action: KeybindActionId,
  talk: Pick<TalkState, 'muted' | 'cameraOn' | 'cameraOpening' | 'screenOn'>,
): boolean =>
  (action === 'toggleMute' && talk.muted) ||
  (action === 'toggleCamera' && !talk.cameraOn && !talk.cameraOpening) ||
  (action === 'toggleScreen' && !talk.screenOn);
