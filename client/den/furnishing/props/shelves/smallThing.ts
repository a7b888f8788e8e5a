import type { Group } from 'three';
import type { ItemSlot } from '#contract/places/denLayout.ts';
import type { PropToolkit } from '../../toolkit/propToolkit.ts';

/** Everything needed to build a small thing in the group `frame`, facing the front. */
export type SmallThing = {
  readonly tools: PropToolkit;
  readonly frame: Group;
  readonly color: string;
  /** The colour, mixed with a third of white. */
  readonly light: string;
  readonly slot: ItemSlot;
};
