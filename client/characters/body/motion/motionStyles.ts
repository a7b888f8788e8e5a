import { HELD_ITEMS, MOTION_STYLES } from '#rules/appearance/extras.ts';
import type { Gait } from './walking.ts';

/** How someone moves, as indexes in the lists of styles and held items. */
export type MotionStyles = {
  readonly walk: number;
  readonly idle: number;
  readonly sit: number;
  readonly held: number;
  readonly tablet: boolean;
};

export const getNamedStyles = ({ walk, idle, sit, held, tablet }: MotionStyles) => ({
  walk: MOTION_STYLES.walk[walk] ?? 'Default',
  idle: MOTION_STYLES.idle[idle] ?? 'Relaxed',
  sit: MOTION_STYLES.sit[sit] ?? 'Upright',
  held: HELD_ITEMS[held] ?? 'None',
  tablet,
});
export type NamedStyles = ReturnType<typeof getNamedStyles>;

const WALK_GAITS: Readonly<Record<NamedStyles['walk'], Gait>> = {
  Default: { stride: 9, swing: 0.66, bounce: 0.03 },
  Bouncy: { stride: 10.5, swing: 0.5, bounce: 0.09 },
  Chill: { stride: 6.5, swing: 0.32, bounce: 0.015 },
  Sneaky: { stride: 7, swing: 0.35, bounce: 0.012, lift: 0.3, crouch: 0.1 },
  March: { stride: 8, swing: 0.58, bounce: 0.04, lift: 0.42 },
};
/** Height of the hips that the gaits were made for, in metres. */
export const USUAL_HIPS = 0.75;

/**
 * Returns a gait that fits the height of the hips. Short legs take quicker and wider steps, so that their
 * feet keep up with the ground.
 */
export function getGait(walk: NamedStyles['walk'], hips: number): Gait {
  const gait = WALK_GAITS[walk];
  const shortness = USUAL_HIPS / hips;
  return {
    ...gait,
    stride: gait.stride * shortness ** 0.45,
    swing: gait.swing * shortness ** 0.55,
    bounce: gait.bounce * Math.min(1, 1 / shortness),
  };
}
