import { type MuteState, NOT_MUTED, type TalkKind } from '../../talk/talkState.ts';

export type TalkMuteState = MuteState & {
  /** True if the page muted the user and hasn't told them yet. Until then, being muted doesn't count as their choice. */
  readonly isUnannounced?: boolean;
  /** The channel or conversation. Missing while a call is only ringing. */
  readonly talkId?: string;
};

/**
 * Decides who can hear the user, and whom they can hear. The user can be in a voice channel and a direct call at the same
 * time, and each has its own buttons to mute and deafen. The main buttons, next to the user's name, change:
 *
 * - `next` while the user is in no talk. The next one starts with it.
 * - The talk that the user is in.
 * - Both talks while the user is in two, except that they don't unmute `talkToKeepMuted`.
 *
 * `startTalk` and `endTalk` add and remove talks. `pressButton` mutes, unmutes, deafens and undeafens.
 */
export type MuteStates = {
  readonly voice: TalkMuteState | null;
  readonly direct: TalkMuteState | null;
  readonly next: TalkMuteState;
  /** The talk that the user has muted separately, or where they only listen. */
  readonly talkToKeepMuted: TalkKind | null;
};

export const NO_TALKS: MuteStates = { voice: null, direct: null, next: NOT_MUTED, talkToKeepMuted: null };

const MUTED: MuteState = { muted: true, deafened: false };

type Target = TalkKind | 'next';

/** Returns what a button changes: one talk, both, or the next one. Without `talkKind`, it is a main button. */
function getTargets({ voice, direct }: MuteStates, talkKind?: TalkKind): readonly Target[] {
  if (voice && direct) return talkKind ? [talkKind] : ['voice', 'direct'];
  return [voice ? 'voice' : direct ? 'direct' : 'next'];
}

/**
 * True if the button shows the user as muted or deafened. During two talks, a main button shows this only if it is true in
 * both, because otherwise someone can still hear the user.
 */
export const isSilenced = (states: MuteStates, what: keyof MuteState, talkKind?: TalkKind): boolean =>
  getTargets(states, talkKind).every(target => states[target]?.[what]);

/** Mutes, unmutes, deafens or undeafens the user in one talk. */
export function changeTalk(states: MuteStates, target: Target, change: Partial<MuteState>): MuteStates {
  const state = states[target];
  if (!state) return states;
  // Deafening also mutes, but undeafening doesn't unmute.
  const muted = change.muted ?? (change.deafened || state.muted);
  const deafened = change.deafened ?? state.deafened;
  if (muted === state.muted && deafened === state.deafened) return states;
  return { ...states, [target]: { ...state, muted, deafened, isUnannounced: false } };
}

/** Toggles what the button shows. Talks that are already in the new state don't change. */
export function pressButton(before: MuteStates, what: keyof MuteState, talkKind?: TalkKind): MuteStates {
  const value = !isSilenced(before, what, talkKind);
  const targets = getTargets(before, talkKind);
  const isUnmutingBoth = what === 'muted' && !value && targets.length > 1;
  const after = targets
    .filter(target => !isUnmutingBoth || target !== before.talkToKeepMuted)
    .reduce((states, target) => changeTalk(states, target, { [what]: value }), before);
  if (!talkKind) return after;
  // If both were muted separately, the main button unmutes only the call. The channel must not hear
  // what is said in the call.
  return { ...after, talkToKeepMuted: after.voice?.muted ? 'voice' : after.direct?.muted ? 'direct' : null };
}

/** Returns a talk's mute state as the user has chosen it, without a mute that only the page chose. */
const getChosen = ({ muted, deafened, isUnannounced }: TalkMuteState): MuteState => ({
  muted: muted && !isUnannounced,
  deafened,
});

type NewTalk = {
  readonly talkKind: TalkKind;
  readonly talkId: string;
  /** The talk's mute state so far. Null if the page can't know whether the user wants to be heard there. */
  readonly known: MuteState | null;
};

/**
 * Returns the mute state of a new talk. The user starts muted if the main button shows it, if they were muted in that talk
 * before, or if that is unknown.
 */
function getFirstState(before: MuteStates, { talkKind, talkId, known }: NewTalk): TalkMuteState {
  const here = getChosen(before[talkKind] ?? before.voice ?? before.direct ?? before.next);
  const there = known ?? MUTED;
  return {
    muted: here.muted || there.muted,
    deafened: here.deafened || there.deafened,
    isUnannounced: !known && !here.muted,
    talkId,
  };
}

/** Returns the talk that the main button doesn't unmute once a new talk has started. */
function getTalkToKeepMuted(
  before: MuteStates,
  { talkKind, known }: NewTalk,
  isMuted: boolean,
): TalkKind | null {
  const { voice, direct, talkToKeepMuted } = before;
  const isReplaced = before[talkKind] !== null;
  const isUnmutedNow = talkToKeepMuted === talkKind && !isMuted;
  if (isReplaced && talkToKeepMuted && !isUnmutedNow) return talkToKeepMuted;
  // Someone who was only listening in the channel, here or on another device, stays muted there during a call.
  const isListening = talkKind === 'voice' ? (known ?? MUTED).muted : !direct && voice?.muted;
  return isListening ? 'voice' : null;
}

/** Adds a talk, or replaces the one of the same kind. */
export function startTalk(before: MuteStates, talk: NewTalk): MuteStates {
  const state = getFirstState(before, talk);
  return {
    ...before,
    [talk.talkKind]: state,
    talkToKeepMuted: getTalkToKeepMuted(before, talk, state.muted),
  };
}

/** Removes a talk. Unmutes the user after their last one, but keeps a choice made for a talk that never started. */
export function endTalk(before: MuteStates, talkKind: TalkKind, hasStarted: boolean): MuteStates {
  const ended = before[talkKind];
  if (!ended) return before;
  const after: MuteStates = { ...before, [talkKind]: null, talkToKeepMuted: null };
  if (after.voice || after.direct) return after;
  return { ...after, next: hasStarted ? NOT_MUTED : getChosen(ended) };
}
