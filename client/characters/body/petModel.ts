import type { Object3D } from 'three';

/** How a pet rests. */
export type PetPose = 'sit' | 'lie';

/** How high a pet is over the ground, how much taller than usual, as a factor, and how far its nose is down, in radians. */
export type PetHop = { readonly lift: number; readonly stretch: number; readonly tilt: number };

export type PetStep = {
  readonly moving: boolean;
  readonly running?: boolean;
  /** Over the ground, in metres a second of a pet at its own size. */
  readonly speed?: number;
  readonly pose?: PetPose | undefined;
  /** For those without real legs. */
  readonly hop?: PetHop | undefined;
};

/** An animated pet. It moves only within itself: its position in the world is set from outside. */
export type PetModel = {
  /** Stands on the floor and faces +z. */
  readonly object: Object3D;
  update(step: number, how: PetStep): void;
  /** Settles when there is something to be seen; pets made in code are there at once. */
  readonly ready?: Promise<void>;
  /** Whether it walks with real legs, which must not slide. */
  readonly realistic?: boolean;
  dispose(): void;
};
