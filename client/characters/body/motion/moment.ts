import type { EmoteId } from '#contract/loungeHub.ts';
import type { CharacterPose } from '../characterBody.ts';

/** Duration of each emote, in seconds. */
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

/** Checks the name of an emote, because other people can send anything. */
export const isEmoteId = (name: string): name is EmoteId => Object.hasOwn(EMOTE_DURATIONS, name);

/** State of a body in one frame. */
export type Moment = {
  /** Running time, in seconds. */
  time: number;
  pose: CharacterPose;
  emote: EmoteId | null;
  /** Progress of the emote, from 0 to 1. */
  progress: number;
  /** How far the left leg is in front of the right one, from -1 to 1. 0 unless walking. */
  stride: number;
  /** Current height of a jump, from 0 to 1. */
  jump: number;
  isSipping: boolean;
};

/**
 * Updates the `Moment` of a body in each frame. `held` is the item in its hand, `own` overrides the durations of emotes.
 */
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
    advance(pose: CharacterPose, step: number): void {
      now.time += step;
      now.pose = pose;
      emoteLeft = Math.max(0, emoteLeft - step);
      if (emoteLeft === 0) now.emote = null;
      now.progress = now.emote ? 1 - emoteLeft / durations[now.emote] : 0;
      now.jump = now.emote === 'jump' ? Math.sin(Math.PI * now.progress) : 0;
      now.isSipping = held === 'Mug' && now.time % 7 > 5.4;
    },
    /** Starts an emote, replacing one that is still playing. Returns false if there is none with that name. */
    emote(name: string): boolean {
      if (!isEmoteId(name)) return false;
      now.emote = name;
      emoteLeft = durations[name];
      return true;
    },
  };
}
