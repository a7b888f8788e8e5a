import { create } from 'zustand';
import { listeners } from '#core/listeners.ts';
import { sounds } from '#core/sounds/sounds.ts';
import type { CallSession } from '../../callFocus.ts';
import type { OwnSound } from '../../talk/talkState.ts';
import { leaveMark, readMark } from './soundMark.ts';

export const SOUND_ON: OwnSound = { muted: false, deafened: false };

type TalkSound = OwnSound & {
  /** The page muted the user and has not told them yet. Until then it does not count as their choice. */
  readonly mustBeTold?: boolean;
  /** For the user's other windows, which may take the talk over. Missing while a call only rings. */
  readonly talkId?: string;
};

/**
 * Everything that decides who hears the user and whom they hear. The "common button" is the one at the user's own name: it
 * mutes them everywhere. Each talk also has a button of its own.
 */
type OwnSounds = {
  /** The voice channel and the direct call that the user is in on this device. */
  readonly voice: TalkSound | null;
  readonly direct: TalkSound | null;
  /** Chosen while in neither, for the next talk. */
  readonly next: TalkSound;
  /** While in both: the one that the common button does not unmute, because the user was muted there alone. */
  readonly staysMuted: CallSession | null;
};
const useSounds = create<OwnSounds>()(() => ({
  voice: null,
  direct: null,
  next: SOUND_ON,
  staysMuted: null,
}));

/** What the common button acts on: the talks that the user is in, or else the next one. */
function commonPlaces({ voice, direct }: OwnSounds): readonly (CallSession | 'next')[] {
  if (voice && direct) return ['voice', 'direct'];
  return [voice ? 'voice' : direct ? 'direct' : 'next'];
}

/** Muted is only who is so in both talks. Otherwise somebody still hears them. */
const isOffIn = (now: OwnSounds, what: keyof OwnSound, places = commonPlaces(now)) =>
  places.every(place => now[place]?.[what]);

/** What the common button shows. */
export const useOwnSound = (what: keyof OwnSound): boolean => useSounds(now => isOffIn(now, what));

export function ownSound(): OwnSound {
  const now = useSounds.getState();
  return { muted: isOffIn(now, 'muted'), deafened: isOffIn(now, 'deafened') };
}

/** Copies each change to the store of that talk, which its views and its microphone follow. */
export const followOwnSound = (session: CallSession, set: (sound: OwnSound) => void) =>
  useSounds.subscribe((now, before) => {
    const sound = now[session];
    const hasBegun = sound?.talkId !== undefined;
    if (hasBegun && sound !== before[session]) set({ muted: sound.muted, deafened: sound.deafened });
  });

function turn(place: CallSession | 'next', what: keyof OwnSound, isOff: boolean): void {
  const sound = useSounds.getState()[place];
  if (!sound) return;
  // Deafening also mutes, and hearing again does not unmute.
  const muted = what === 'muted' ? isOff : isOff || sound.muted;
  const deafened = what === 'deafened' ? isOff : sound.deafened;
  if (muted !== sound.muted || deafened !== sound.deafened)
    useSounds.setState({ [place]: { ...sound, muted, deafened, mustBeTold: false } });
}

/** For a lost microphone: the buttons then show that nobody hears the user there. */
export const muteWithoutMicrophone = (session: CallSession): void => turn(session, 'muted', true);

/** Called when somebody mutes or deafens themselves, and is so in all talks of this page by now. */
export const soundTurnedOff = listeners();

/**
 * Turns what is shown into its opposite, in one talk or in all that the user is in. Talks that are that way already stay
 * so, and the common button opens no microphone that was closed apart.
 */
export function toggleOwnSound(what: keyof OwnSound, session?: CallSession): void {
  const before = useSounds.getState();
  const places = session && before[session] ? [session] : commonPlaces(before);
  const isOff = !isOffIn(before, what, places);
  const staysMuted = what === 'muted' && !isOff && places.length > 1 ? before.staysMuted : null;
  for (const place of places) if (place !== staysMuted) turn(place, what, isOff);
  if (session) {
    const { voice, direct } = useSounds.getState();
    // Someone muted in both by their own buttons speaks in the call first, and the channel must not hear that.
    useSounds.setState({ staysMuted: voice?.muted ? 'voice' : direct?.muted ? 'direct' : null });
  }
  if (what === 'muted') sounds[isOff ? 'mute' : 'unmute']();
  else sounds[isOff ? 'deafen' : 'undeafen']();
  if (isOff && ownSound()[what]) soundTurnedOff.call();
}

/** From now on the call that rings has a sound of its own, with which it begins; if it doesn't, that ends with the ringing. */
export function partFromCall(): void {
  if (!useSounds.getState().direct) useSounds.setState({ direct: ownSound() });
}

/** Mutes the user in their channel alone while a call rings. */
export function muteBeforeCall(): void {
  partFromCall();
  toggleOwnSound('muted', 'voice');
}

/** How the user has chosen to sound. */
const chosen = ({ muted, deafened, mustBeTold }: TalkSound): OwnSound => ({
  muted: muted && !mustBeTold,
  deafened,
});

type Beginning = {
  readonly session: CallSession;
  readonly talkId: string;
  /** The talk was taken over from another window or device. */
  readonly isTakenOver: boolean;
  /** The user is in a call, and somebody else has chosen this moment: what they say now is not for this talk. */
  readonly isOverhearing?: boolean;
};

/**
 * A talk begins as muted and deafened as the buttons show then, whichever way leads into it. One that is taken over from
 * another window stays as it was there, and is muted where this browser knows nothing of it, as is one that would overhear
 * a call: see `tellIfMuted`. Call this before the microphone can be heard.
 */
export function beginOwnSound({ session, talkId, isTakenOver, isOverhearing }: Beginning): void {
  const before = useSounds.getState();
  const { voice, direct, next } = before;
  const here = chosen(before[session] ?? voice ?? direct ?? next);
  // Undefined if the page cannot know whether the user wants to be heard there.
  const known = isOverhearing ? undefined : isTakenOver ? readMark(session, talkId) : SOUND_ON;
  const there = known ?? { muted: true, deafened: false };
  const muted = here.muted || there.muted;
  const deafened = here.deafened || there.deafened;
  // Someone who has only listened in the channel, here or on the other device, is not heard there during a call either.
  const isListening = session === 'voice' ? there.muted : !direct && voice?.muted;
  const isHeardAgain = !muted && before.staysMuted === session;
  const staysMuted = before[session] && !isHeardAgain ? before.staysMuted : null;
  useSounds.setState({
    [session]: { muted, deafened, mustBeTold: !known && !here.muted, talkId },
    staysMuted: staysMuted ?? (isListening ? 'voice' : null),
  });
}

/** Tells the user if the page has muted them in the talk that has begun. From then on it holds like a choice of theirs. */
export function tellIfMuted(session: CallSession, tell: () => void): void {
  const sound = useSounds.getState()[session];
  if (!sound?.mustBeTold) return;
  useSounds.setState({ [session]: { ...sound, mustBeTold: false } });
  tell();
}

/** After the last talk the sound is on again. A choice made for a talk that never began stays. */
export function endOwnSound(session: CallSession, cameAbout: boolean): void {
  const ended = useSounds.getState()[session];
  if (!ended) return;
  useSounds.setState({ [session]: null, staysMuted: null });
  const { voice, direct } = useSounds.getState();
  if (!voice && !direct) useSounds.setState({ next: cameAbout ? SOUND_ON : chosen(ended) });
}

// The user's other windows read how they sound in a talk that they are in here.
for (const session of ['voice', 'direct'] as const) {
  let takeMark: (() => void) | undefined;
  useSounds.subscribe(({ [session]: now }, { [session]: before }) => {
    if ((['talkId', 'muted', 'deafened'] as const).every(key => now?.[key] === before?.[key])) return;
    takeMark?.();
    takeMark = now?.talkId === undefined ? undefined : leaveMark(session, now.talkId, now);
  });
}

/** For a talk that was taken over from another device, and is muted here without the user's doing. */
export const MUTED_HERE = 'You are muted here. Unmute to be heard.';

/** The same for a voice channel while there is a call, too, in which the user may be heard. */
export const mutedIn = (channelName: string | null): string =>
  `You are muted in ${channelName || 'the voice channel'}. Unmute there to be heard.`;
