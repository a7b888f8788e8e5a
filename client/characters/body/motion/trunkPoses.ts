import type { Moment } from './moment.ts';
import type { NamedStyles } from './motionStyles.ts';

/** Returns how far the trunk leans, in radians. Negative values lean forwards. */
export function getLean({ pose, emote }: Moment, { walk, sit }: NamedStyles): number {
  if (pose === 'sit') return sit === 'Lean back' ? 0.3 : sit === 'Hug knees' ? -0.25 : 0;
  if (emote === 'crouch') return -0.35;
  if (pose === 'walk') return walk === 'Sneaky' ? -0.3 : walk === 'March' ? 0.05 : -0.05;
  return 0;
}

/** True if the idle style is visible: no other motion hides it. */
const isCalm = ({ pose, emote }: Moment) => pose === 'sit' || (pose === 'idle' && emote === null);

/** How far the idle style tilts the head backwards, and turns it to the left. In radians. */
export const getIdleTilt = (now: Moment, { idle }: NamedStyles): number =>
  idle === 'Sleepy' && isCalm(now) ? -0.3 - Math.sin(0.8 * now.time) * 0.05 : 0;
export const getIdleTurn = (now: Moment, { idle }: NamedStyles): number =>
  idle === 'Curious' && isCalm(now) ? Math.sin(0.7 * now.time) * 0.55 : 0;
/** How high someone with an energetic idle style bobs while standing. */
export const getIdleBob = ({ time, pose, emote }: Moment, { idle }: NamedStyles): number =>
  idle === 'Energetic' && pose === 'idle' && emote === null ? Math.abs(Math.sin(4.5 * time)) * 0.025 : 0;

/** Held items that people look down at. */
export const WATCHED_ITEMS: readonly string[] = ['Book', 'Controller', 'Phone'];

/** How high an emote lifts the body, in metres, and how far it turns the body, in radians. */
export function getEmoteLift({ time, emote, jump }: Moment): number {
  if (emote === 'cheer') return Math.abs(Math.sin(9 * time)) * 0.12;
  if (emote === 'dance') return Math.abs(Math.sin(8 * time)) * 0.06;
  return jump * 0.4;
}
export function getEmoteTurn({ time, emote, progress }: Moment): number {
  if (emote === 'spin') return 2 * Math.PI * progress;
  return emote === 'dance' ? Math.sin(8 * time) * 0.35 : 0;
}
