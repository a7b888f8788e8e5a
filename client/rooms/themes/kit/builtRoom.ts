import type { GameActivityGroup } from '../gameActivities.ts';

/**
 * A room without the people in it. When a builder returns it, all obstacles are in the collider group, but textures and
 * models may still be loading.
 */
export type BuiltRoom = {
  /** Resolves when everything has loaded, and rejects if something failed. */
  readonly ready: Promise<void>;
  /** Pass true to hide the ceiling and everything that hangs from it, for the view from above. */
  setOverview(on: boolean): void;
  /** Call this on every frame to animate things like flames and dust. `time` is the frame clock in milliseconds. */
  update?(time: number): void;
  /** Shows what people are playing, in rooms with a board for it. */
  setGameActivities?(groups: readonly GameActivityGroup[]): void;
  dispose(): void;
};
