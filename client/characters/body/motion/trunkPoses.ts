import type { Moment } from './moment.ts';
import type { NamedStyles } from './motionStyles.ts';

/** How far a trunk is bent, in radians; below 0 forwards. */
export function leanOf({ pose, emote }: Moment, { walk, sit }: NamedStyles): number {
  if (pose === 'sit') return sit === 'Lean back' ? 0.3 : sit === 'Hug knees' ? -0.25 : 0;
  if (emote === 'crouch') return -0.35;
  if (pose === 'walk') return walk === 'Sneaky' ? -0.3 : walk === 'March' ? 0.05 : -0.05;
  return 0;
}

/** Whether there is time for the idle style. */
const isCalm = ({ pose, emote }: Moment) => pose === 'sit' || (pose === 'idle' && emote === null);

/** How the idle style holds a head, in radians: backwards, and to the left. */
export const idleTilt = (now: Moment, { idle }: NamedStyles): number =>
  idle === 'Sleepy' && isCalm(now) ? -0.3 - Math.sin(0.8 * now.time) * 0.05 : 0;
export const idleTurn = (now: Moment, { idle }: NamedStyles): number =>
  idle === 'Curious' && isCalm(now) ? Math.sin(0.7 * now.time) * 0.55 : 0;
/** How high somebody bobs who cannot stand still. */
export const idleBob = ({ time, pose, emote }: Moment, { idle }: NamedStyles): number =>
  idle === 'Energetic' && pose === 'idle' && emote === null ? Math.abs(Math.sin(4.5 * time)) * 0.025 : 0;

/** What people look down at. */
export const READ: readonly string[] = ['Book', 'Controller', 'Phone'];

/** How high an emote lifts a body, in metres, and how far it turns it, in radians. */
export function emoteLift({ time, emote, jump }: Moment): number {
  if (emote === 'cheer') return Math.abs(Math.sin(9 * time)) * 0.12;
  if (emote === 'dance') return Math.abs(Math.sin(8 * time)) * 0.06;
  return jump * 0.4;
}
export function emoteTurn({ time, emote, progress }: Moment): number {
  if (emote === 'spin') return 2 * Math.PI * progress;
  return emote === 'dance' ? Math.sin(8 * time) * 0.35 : 0;
}
