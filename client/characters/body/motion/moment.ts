import type { EmoteId } from '#contract/loungeHub.ts';
import type { CharacterPose } from '../characterBody.ts';

/** How long each emote runs, in seconds. */
const EMOTE_DURATIONS: Readonly<Record<EmoteId, number>> = {
  yes: 1,
  no: 1,
  jump: 0.75,
  crouch: 1,
  wave: 1.8,
  cheer: 1.4,
  dance: 2.4,
  spin: 1,
};

/** Emotes arrive from other people too, who may send anything. */
export const isEmoteId = (name: string): name is EmoteId => Object.hasOwn(EMOTE_DURATIONS, name);

/** What a body is doing in one frame. */
export type Moment = {
  /** Seconds. */
  time: number;
  pose: CharacterPose;
  emote: EmoteId | null;
  /** Of the emote, 0 to 1. */
  progress: number;
  /** How far the left leg is before the right one, -1 to 1; 0 unless walking. */
  stride: number;
  /** How high a jump is, 0 to 1. */
  jump: number;
  isSipping: boolean;
};

/** Carries what a body is doing from frame to frame. `held` is what is in its hand. */
export function createMoment(held: string, own: Partial<typeof EMOTE_DURATIONS> = {}) {
  const durations = { ...EMOTE_DURATIONS, ...own };
  const now: Moment = {
    time: 0,
    pose: 'idle',
    emote: null,
    progress: 0,
    stride: 0,
    jump: 0,
    isSipping: false,
  };
  let emoteLeft = 0;
  return {
    now,
    /** Goes on to the next frame. */
    pass(pose: CharacterPose, step: number): void {
      now.time += step;
      now.pose = pose;
      emoteLeft = Math.max(0, emoteLeft - step);
      if (emoteLeft === 0) now.emote = null;
      now.progress = now.emote ? 1 - emoteLeft / durations[now.emote] : 0;
      now.jump = now.emote === 'jump' ? Math.sin(Math.PI * now.progress) : 0;
      // For a moment, every few seconds.
      now.isSipping = held === 'Mug' && now.time % 7 > 5.4;
    },
    /** Begins an emote in place of a running one; false if there is none of that name. */
    emote(name: string): boolean {
      if (!isEmoteId(name)) return false;
      now.emote = name;
      emoteLeft = durations[name];
      return true;
    },
  };
}
