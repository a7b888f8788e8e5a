import type { Group } from 'three';
import type { ItemSlot } from '#contract/places/denLayout.ts';
import type { PropToolkit } from '../../toolkit/propToolkit.ts';

/** What a small thing is made with. It stands in a frame of its own, and looks to the front. */
export type SmallThing = {
  readonly tools: PropToolkit;
  readonly frame: Group;
  readonly color: string;
  /** The colour, a third of the way to white. */
  readonly light: string;
  readonly slot: ItemSlot;
};
