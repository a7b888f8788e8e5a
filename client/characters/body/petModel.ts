import type { Object3D } from 'three';

export type PetPose = 'sit' | 'lie';

/**
 * How high a pet is above the ground, how much taller than usual, as a factor, and how far its
 * nose points down, in radians.
 */
export type PetHop = { readonly lift: number; readonly stretch: number; readonly tilt: number };

export type PetStep = {
  readonly moving: boolean;
  readonly running?: boolean;
  /** Speed over the ground in metres per second, before the pet is scaled. */
  readonly speed?: number;
  readonly pose?: PetPose | undefined;
  /** Set only for pets without real legs. */
  readonly hop?: PetHop | undefined;
};

/** An animated pet. It only moves its own parts: the caller sets its position in the world. */
export type PetModel = {
  /** The pet's root node. The pet stands on the floor and faces +z. */
  readonly object: Object3D;
  update(step: number, how: PetStep): void;
  /** Settles when the pet is visible. Missing for pets made in code, which are visible immediately. */
  readonly ready?: Promise<void>;
  /** True if the pet walks with real legs, which must not slide. */
  readonly realistic?: boolean;
  dispose(): void;
};
