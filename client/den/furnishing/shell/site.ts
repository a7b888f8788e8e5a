import type { DenLayout } from '#contract/places/denLayout.ts';
import type { RoomKit } from '#rooms/themes/kit/roomKit.ts';
import { denHalfSize } from '#rules/den/room/size.ts';
import type { DenMood } from '#rules/den/room/styles.ts';
import type { PropToolkit } from '../toolkit/propToolkit.ts';

/** What the parts of a den's room are built with. */
export type DenSite = {
  readonly den: DenLayout;
  readonly mood: DenMood;
  /** From the middle of the room to its outer walls. */
  readonly half: number;
  readonly kit: RoomKit;
  readonly tools: PropToolkit;
};

export const WALL_HEIGHT = 3.4;
/** `half` in a den of the usual size. */
export const USUAL_HALF = denHalfSize({});
/** Rails, frames and crowns. */
export const TRIM_COLOR = '#f4ead8';
export const WAINSCOT_COLOR = '#efe3cc';
