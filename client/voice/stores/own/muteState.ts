import { create } from 'zustand';
import { createListeners } from '#core/listeners.ts';
import { sounds } from '#core/sounds/sounds.ts';
import { type MuteState, NOT_MUTED, type TalkKind } from '../../talk/talkState.ts';
import {
  changeTalk,
  endTalk,
  isSilenced,
  type MuteStates,
  NO_TALKS,
  pressButton,
  startTalk,
} from './muteTransitions.ts';
import { readSharedMuteState, shareMuteState } from './sharedMuteState.ts';

/** The mute state of each talk. `muteTransitions.ts` explains the states. */
const useMuteStates = create<MuteStates>()(() => NO_TALKS);

const update = (change: (states: MuteStates) => MuteStates) => useMuteStates.setState(change);

/** True if the main button shows the user as muted or deafened. */
export const useMuteState = (what: keyof MuteState): boolean =>
  useMuteStates(states => isSilenced(states, what));

export function getMuteState(): MuteState {
  const states = useMuteStates.getState();
  return { muted: isSilenced(states, 'muted'), deafened: isSilenced(states, 'deafened') };
}

/** Copies each change to the talk's own store, which its views and microphone follow. */
export const followMuteState = (talkKind: TalkKind, set: (state: MuteState) => void) =>
  useMuteStates.subscribe((now, before) => {
    const state = now[talkKind];
    const hasStarted = state?.talkId !== undefined;
    if (hasStarted && state !== before[talkKind]) set({ muted: state.muted, deafened: state.deafened });
  });

/** Call this when the microphone is lost, so that the buttons show that nobody can hear the user. */
export const muteWithoutMicrophone = (talkKind: TalkKind): void =>
  update(states => changeTalk(states, talkKind, { muted: true }));

/** Called when the user has muted or deafened themselves and is now muted or deafened in every talk on this page. */
export const selfSilenced = createListeners();

/** Handles a press on the button of a talk, or on a main button if there is no `talkKind`. */
export function toggleMuteState(what: keyof MuteState, talkKind?: TalkKind): void {
  const isNowSilenced = !isSilenced(useMuteStates.getState(), what, talkKind);
  update(states => pressButton(states, what, talkKind));
  if (what === 'muted') sounds[isNowSilenced ? 'mute' : 'unmute']();
  else sounds[isNowSilenced ? 'deafen' : 'undeafen']();
  if (isNowSilenced && getMuteState()[what]) selfSilenced.emit();
}

/** Gives a ringing call its own mute state. It applies if the user joins the call, and is dropped otherwise. */
export const separateRingingCall = (): void =>
  update(states => (states.direct ? states : { ...states, direct: getMuteState() }));

export function muteChannelDuringRing(): void {
  separateRingingCall();
  toggleMuteState('muted', 'voice');
}

type JoinedTalk = {
  readonly talkKind: TalkKind;
  readonly talkId: string;
  /** True if the talk was taken over from another window or device. */
  readonly isTakenOver: boolean;
  /** True if someone else let the user into this talk during a call. What the user is saying is only meant for the call. */
  readonly isDuringCall?: boolean;
};

/** Returns null if the page can't know whether the user wants to be heard in that talk. */
function getKnownState({ talkKind, talkId, isTakenOver, isDuringCall }: JoinedTalk): MuteState | null {
  if (isDuringCall) return null;
  return isTakenOver ? readSharedMuteState(talkKind, talkId) : NOT_MUTED;
}

/**
 * Sets the mute state of a new talk. Call this before the microphone can be heard, and `notifyIfMuted` once the user
 * has joined.
 */
export const startMuteState = (talk: JoinedTalk): void =>
  update(states => startTalk(states, { ...talk, known: getKnownState(talk) }));

/** Notifies the user if the page has muted them in a new talk. From then on, being muted counts as their choice. */
export function notifyIfMuted(talkKind: TalkKind, notify: () => void): void {
  const state = useMuteStates.getState()[talkKind];
  if (!state?.isUnannounced) return;
  useMuteStates.setState({ [talkKind]: { ...state, isUnannounced: false } });
  notify();
}

/** Call this when a talk ends. `hasStarted` is false if the user never joined it. */
export const endMuteState = (talkKind: TalkKind, hasStarted: boolean): void =>
  update(states => endTalk(states, talkKind, hasStarted));

// Share the mute state with the user's other windows.
for (const talkKind of ['voice', 'direct'] as const) {
  let stopSharing: (() => void) | undefined;
  useMuteStates.subscribe(({ [talkKind]: now }, { [talkKind]: before }) => {
    if ((['talkId', 'muted', 'deafened'] as const).every(key => now?.[key] === before?.[key])) return;
    stopSharing?.();
    stopSharing = now?.talkId === undefined ? undefined : shareMuteState(talkKind, now.talkId, now);
  });
}

/** For a talk that was taken over from another device and that the page has muted here. */
export const MUTED_HERE = "You're muted here. Unmute to be heard.";

/** Names the voice channel, because the user may still be heard in a call. */
export const getMutedText = (channelName: string | null): string =>
  `You're muted in ${channelName || 'the voice channel'}. Unmute there to be heard.`;
