import type { DenLayout } from '#contract/places/denLayout.ts';
import type { RoomKit } from '#rooms/themes/kit/roomKit.ts';
import { denHalfSize } from '#rules/den/room/size.ts';
import type { DenMood } from '#rules/den/room/styles.ts';
import type { PropToolkit } from '../toolkit/propToolkit.ts';

export type DenSite = {
  readonly den: DenLayout;
  readonly mood: DenMood;
  /** The distance from the middle of the room to its outer walls. */
  readonly half: number;
  readonly kit: RoomKit;
  readonly tools: PropToolkit;
};

export const WALL_HEIGHT = 3.4;
/** `half` for a den of the usual size. */
export const USUAL_HALF = denHalfSize({});
export const TRIM_COLOR = '#f4ead8';
export const WAINSCOT_COLOR = '#efe3cc';
