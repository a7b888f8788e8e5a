import { create, useStore } from 'zustand';
import { listeners } from '#core/listeners.ts';
import { sounds } from '#core/sounds/sounds.ts';
import type { CallSession } from '../../callFocus.ts';
import type { OwnSound } from '../../talk/talkState.ts';
import { leaveMark, readMark } from './soundMark.ts';

export const SOUND_ON: OwnSound = { muted: false, deafened: false };

/** The store that holds it: a talk's own, for as long as the user is in that talk. */
type Holder = {
  getState(): OwnSound;
  getInitialState(): OwnSound;
  setState(change: OwnSound): void;
  subscribe(hear: (now: OwnSound, before: OwnSound) => void): () => void;
};
type InTalk = { readonly holder: Holder; readonly forget: () => void };

/** The talks that the user is in on this device. They can be muted apart. */
const useTalks = create<Readonly<Record<CallSession, InTalk | null>>>()(() => ({
  voice: null,
  direct: null,
}));
/** What was chosen outside a talk, for the next one. */
const useChoice = create<OwnSound>()(() => SOUND_ON);
/** Talks under way that are muted without the user's doing, and without their knowing it yet. */
const mutedUnasked = new Set<Holder>();

/** How the user has chosen to sound. */
function chosenIn(holder: Holder): OwnSound {
  const { muted, deafened } = holder.getState();
  return { muted: muted && !mutedUnasked.has(holder), deafened };
}

/** Where the sound of either talk is held. What the user is not in goes by the other one, or by what they have chosen. */
function holders({ voice, direct } = useTalks.getState()): Readonly<Record<CallSession, Holder>> {
  const any = (voice ?? direct)?.holder ?? useChoice;
  return { voice: voice?.holder ?? any, direct: direct?.holder ?? any };
}

/**
 * What the buttons at the user's own name show: muted is only who is so in both talks. Otherwise somebody still hears them.
 */
export function useOwnSound(what: keyof OwnSound): boolean {
  const { voice, direct } = holders(useTalks());
  const isOffInVoice = useStore(voice, sound => sound[what]);
  const isOffInCall = useStore(direct, sound => sound[what]);
  return isOffInVoice && isOffInCall;
}

const isOffIn = (shown: readonly Holder[], what: keyof OwnSound) =>
  shown.every(holder => holder.getState()[what]);

export function ownSound(): OwnSound {
  const both = Object.values(holders());
  return { muted: isOffIn(both, 'muted'), deafened: isOffIn(both, 'deafened') };
}

function turn(holder: Holder, what: keyof OwnSound, isOff: boolean): void {
  const { muted, deafened } = holder.getState();
  // Deafening also mutes, and hearing again does not unmute.
  holder.setState(what === 'muted' ? { muted: isOff, deafened } : { muted: isOff || muted, deafened: isOff });
}

/** Called when somebody mutes or deafens themselves, and is so in all talks of this page by now. */
export const soundTurnedOff = listeners();

/** The one talk in which the common button unmutes the user, who was muted in the other one apart. Null for both. */
let unmutesOnly: CallSession | null = null;

/**
 * Turns what is shown into its opposite, in one talk or in all that the user is in. Talks that are that way already stay
 * so, and the common button opens no microphone that was closed apart.
 */
export function toggleOwnSound(what: keyof OwnSound, session?: CallSession): void {
  const talks = holders();
  const shown = session ? [talks[session]] : Object.values(talks);
  const isOff = !isOffIn(shown, what);
  const only = what === 'muted' && !session && !isOff && unmutesOnly;
  for (const holder of only ? [talks[only]] : shown) turn(holder, what, isOff);
  // Who was muted apart in both speaks in the call first: nobody in the channel is to hear that.
  if (session)
    unmutesOnly = talks.voice.getState().muted ? 'direct' : talks.direct.getState().muted ? 'voice' : null;
  if (what === 'muted') sounds[isOff ? 'mute' : 'unmute']();
  else sounds[isOff ? 'deafen' : 'undeafen']();
  if (isOff && ownSound()[what]) soundTurnedOff.call();
}

/** From now on the call that rings has a sound of its own, with which it begins; if it doesn't, that ends with the ringing. */
export function partFromCall(): void {
  if (useTalks.getState().direct) return;
  const holder = create(ownSound);
  useTalks.setState({ direct: { holder, forget: () => undefined } });
}

/** Mutes the user in their channel alone while a call rings. */
export function muteBeforeCall(): void {
  partFromCall();
  toggleOwnSound('muted', 'voice');
}

type Beginning = {
  readonly session: CallSession;
  readonly holder: Holder;
  readonly talkId: string;
  /** The talk was taken over from another window or device. */
  readonly isTakenOver: boolean;
  /** The user is in a call, and somebody else has chosen this moment: what they say now is not for this talk. */
  readonly isOverhearing?: boolean;
};

/** For a talk that was taken over from another device, and is muted here without the user's doing. */
export const MUTED_HERE = 'You are muted here. Unmute to be heard.';

/** The same for a voice channel while there is a call, too, in which the user may be heard. */
export const mutedIn = (channelName: string | null): string =>
  `You are muted in ${channelName || 'the voice channel'}. Unmute there to be heard.`;

/** Whether the talk that has begun is muted without the user's doing. Then they have to be told, and it stays so. */
export const endUnaskedMuting = (holder: Holder): boolean => mutedUnasked.delete(holder);

/**
 * A talk begins as muted and deafened as the buttons show then, whichever way leads into it. One that is taken over from
 * another window stays as it was there, and is muted where this browser knows nothing of it, as is one that would overhear
 * a call: see `endUnaskedMuting`. Call this before the microphone can be heard.
 */
export function beginOwnSound({ session, holder, talkId, isTakenOver, isOverhearing }: Beginning): void {
  const here = chosenIn(holders()[session]);
  const known = isOverhearing ? undefined : isTakenOver ? readMark(session, talkId) : SOUND_ON;
  const there = known ?? { muted: true, deafened: false };
  // Who has only listened in the channel, here or on the other device, is not heard there during a call either.
  const channel = session === 'direct' ? holders().voice.getState() : there;
  if (!useTalks.getState()[session]) unmutesOnly = channel.muted ? 'direct' : null;
  useTalks.getState()[session]?.forget();
  holder.setState({ muted: here.muted || there.muted, deafened: here.deafened || there.deafened });
  if (!known && !here.muted) mutedUnasked.add(holder);

  let takeMark = leaveMark(session, talkId, holder.getState());
  const stop = holder.subscribe((now, before) => {
    if (now.muted === before.muted && now.deafened === before.deafened) return;
    mutedUnasked.delete(holder);
    takeMark();
    takeMark = leaveMark(session, talkId, now);
  });
  const forget = () => {
    stop();
    mutedUnasked.delete(holder);
    takeMark();
    window.removeEventListener('pagehide', forget);
  };
  window.addEventListener('pagehide', forget);
  useTalks.setState({ [session]: { holder, forget } });
}

/** After the last talk the sound is on again. A choice made for a talk that never began stays. */
export function endOwnSound(session: CallSession, cameAbout: boolean): void {
  const ended = useTalks.getState()[session];
  if (!ended) return;
  const chosen = chosenIn(ended.holder);
  ended.forget();
  useTalks.setState({ [session]: null });
  if (holders().voice === useChoice) useChoice.setState(cameAbout ? SOUND_ON : chosen);
}
