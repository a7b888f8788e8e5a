import { create } from 'zustand';
import { listeners } from '#core/listeners.ts';
import { sounds } from '#core/sounds/sounds.ts';
import type { CallSession } from '../../callFocus.ts';
import type { MuteState } from '../../talk/talkState.ts';
import { readSharedMuteState, shareMuteState } from './sharedMuteState.ts';

export const NOT_MUTED: MuteState = { muted: false, deafened: false };

type TalkMuteState = MuteState & {
  /** The page muted the user and hasn't told them yet. Until then, it doesn't count as their choice. */
  readonly isUnannounced?: boolean;
  /** For the user's other windows, which may take over the talk. Missing while a call is only ringing. */
  readonly talkId?: string;
};

/**
 * Decides who can hear the user, and whom they can hear. The main button, next to the user's name, mutes them everywhere.
 * Each talk also has a button of its own.
 */
type MuteStates = {
  /** The voice channel and the direct call that the user is in on this device. */
  readonly voice: TalkMuteState | null;
  readonly direct: TalkMuteState | null;
  /** Chosen while in neither, for the next talk. */
  readonly next: TalkMuteState;
  /** While in both: the talk that the main button doesn't unmute, because the user was muted only there. */
  readonly staysMuted: CallSession | null;
};
const useMuteStates = create<MuteStates>()(() => ({
  voice: null,
  direct: null,
  next: NOT_MUTED,
  staysMuted: null,
}));

/** What the main button controls: the talks that the user is in, or else the next one. */
function mainButtonTargets({ voice, direct }: MuteStates): readonly (CallSession | 'next')[] {
  if (voice && direct) return ['voice', 'direct'];
  return [voice ? 'voice' : direct ? 'direct' : 'next'];
}

/** The user is muted only if they are muted in both talks. Otherwise someone can still hear them. */
const isOffIn = (now: MuteStates, what: keyof MuteState, places = mainButtonTargets(now)) =>
  places.every(place => now[place]?.[what]);

/** Returns what the main button shows. */
export const useMuteState = (what: keyof MuteState): boolean => useMuteStates(now => isOffIn(now, what));

export function getMuteState(): MuteState {
  const now = useMuteStates.getState();
  return { muted: isOffIn(now, 'muted'), deafened: isOffIn(now, 'deafened') };
}

/** Copies each change to the talk's own store, which its views and microphone follow. */
export const followMuteState = (session: CallSession, set: (state: MuteState) => void) =>
  useMuteStates.subscribe((now, before) => {
    const state = now[session];
    const hasBegun = state?.talkId !== undefined;
    if (hasBegun && state !== before[session]) set({ muted: state.muted, deafened: state.deafened });
  });

function setOff(place: CallSession | 'next', what: keyof MuteState, isOff: boolean): void {
  const state = useMuteStates.getState()[place];
  if (!state) return;
  // Deafening also mutes, but undeafening doesn't unmute.
  const muted = what === 'muted' ? isOff : isOff || state.muted;
  const deafened = what === 'deafened' ? isOff : state.deafened;
  if (muted !== state.muted || deafened !== state.deafened)
    useMuteStates.setState({ [place]: { ...state, muted, deafened, isUnannounced: false } });
}

/** Call this when the microphone is lost, so that the buttons show that nobody can hear the user. */
export const muteWithoutMicrophone = (session: CallSession): void => setOff(session, 'muted', true);

/** Called when the user has muted or deafened themselves and is now muted or deafened in every talk on this page. */
export const selfSilenced = listeners();

/**
 * Toggles what the button shows, in one talk or in all of the user's talks. Talks that are already in the new state don't
 * change, and the main button doesn't unmute a talk that was muted separately.
 */
export function toggleMuteState(what: keyof MuteState, session?: CallSession): void {
  const before = useMuteStates.getState();
  const places = session && before[session] ? [session] : mainButtonTargets(before);
  const isOff = !isOffIn(before, what, places);
  const staysMuted = what === 'muted' && !isOff && places.length > 1 ? before.staysMuted : null;
  for (const place of places) if (place !== staysMuted) setOff(place, what, isOff);
  if (session) {
    const { voice, direct } = useMuteStates.getState();
    // After muting both separately, the user speaks in the call first. The channel must not hear that.
    useMuteStates.setState({ staysMuted: voice?.muted ? 'voice' : direct?.muted ? 'direct' : null });
  }
  if (what === 'muted') sounds[isOff ? 'mute' : 'unmute']();
  else sounds[isOff ? 'deafen' : 'undeafen']();
  if (isOff && getMuteState()[what]) selfSilenced.call();
}

/** Gives a ringing call its own mute state, which applies if the user joins it. Otherwise, it ends with the ringing. */
export function separateRingingCall(): void {
  if (!useMuteStates.getState().direct) useMuteStates.setState({ direct: getMuteState() });
}

export function muteChannelDuringRing(): void {
  separateRingingCall();
  toggleMuteState('muted', 'voice');
}

/** Returns what the user has chosen themselves. */
const getChosen = ({ muted, deafened, isUnannounced }: TalkMuteState): MuteState => ({
  muted: muted && !isUnannounced,
  deafened,
});

type NewTalk = {
  readonly session: CallSession;
  readonly talkId: string;
  /** The talk was taken over from another window or device. */
  readonly isTakenOver: boolean;
  /** The user is in a call, and someone else chose this moment. What they are saying is not meant for this talk. */
  readonly isDuringCall?: boolean;
};

/**
 * Sets the mute state of a new talk. Normally, that is what the main button shows, no matter how the talk started. A talk
 * taken over from another window keeps its state. The user is muted if that state is unknown, or if the new talk would
 * overhear a call: see `notifyIfMuted`. Call this before the microphone can be heard.
 */
export function beginMuteState({ session, talkId, isTakenOver, isDuringCall }: NewTalk): void {
  const before = useMuteStates.getState();
  const { voice, direct, next } = before;
  const here = getChosen(before[session] ?? voice ?? direct ?? next);
  // Undefined if the page can't know whether the user wants to be heard there.
  const known = isDuringCall ? undefined : isTakenOver ? readSharedMuteState(session, talkId) : NOT_MUTED;
  const there = known ?? { muted: true, deafened: false };
  const muted = here.muted || there.muted;
  const deafened = here.deafened || there.deafened;
  // Someone who was only listening in the channel, here or on another device, isn't heard there during a call either.
  const isListening = session === 'voice' ? there.muted : !direct && voice?.muted;
  const isHeardAgain = !muted && before.staysMuted === session;
  const staysMuted = before[session] && !isHeardAgain ? before.staysMuted : null;
  useMuteStates.setState({
    [session]: { muted, deafened, isUnannounced: !known && !here.muted, talkId },
    staysMuted: staysMuted ?? (isListening ? 'voice' : null),
  });
}

/** Notifies the user if the page has muted them in a new talk. From then on, it counts as their choice. */
export function notifyIfMuted(session: CallSession, notify: () => void): void {
  const state = useMuteStates.getState()[session];
  if (!state?.isUnannounced) return;
  useMuteStates.setState({ [session]: { ...state, isUnannounced: false } });
  notify();
}

/** Unmutes the user after their last talk. A choice made for a talk that never started is kept. */
export function endMuteState(session: CallSession, hasStarted: boolean): void {
  const ended = useMuteStates.getState()[session];
  if (!ended) return;
  useMuteStates.setState({ [session]: null, staysMuted: null });
  const { voice, direct } = useMuteStates.getState();
  if (!voice && !direct) useMuteStates.setState({ next: hasStarted ? NOT_MUTED : getChosen(ended) });
}

// Share the mute state with the user's other windows.
for (const session of ['voice', 'direct'] as const) {
  let stopSharing: (() => void) | undefined;
  useMuteStates.subscribe(({ [session]: now }, { [session]: before }) => {
    if ((['talkId', 'muted', 'deafened'] as const).every(key => now?.[key] === before?.[key])) return;
    stopSharing?.();
    stopSharing = now?.talkId === undefined ? undefined : shareMuteState(session, now.talkId, now);
  });
}

/** For a talk that was taken over from another device and that the page has muted here. */
export const MUTED_HERE = 'You are muted here. Unmute to be heard.';

/** Names the voice channel, because the user may still be heard in a call. */
export const getMutedText = (channelName: string | null): string =>
  `You are muted in ${channelName || 'the voice channel'}. Unmute there to be heard.`;
