import type { GameActivityGroup } from '../gameActivities.ts';

/**
 * The surroundings that a room's builder returns. All obstacles are already in the collider group, but textures
 * and models may load later.
 */
export type BuiltRoom = {
  /** Resolves when everything has loaded, and rejects if something failed. */
  readonly ready: Promise<void>;
  /** In the view from above, the ceiling and everything that hangs from it are hidden. */
  setOverview(on: boolean): void;
  /** Animates things like flames and dust. `time` is the frame clock in milliseconds. */
  update?(time: number): void;
  /** Shows what people are playing, in rooms with a board for it. */
  setGameActivities?(groups: readonly GameActivityGroup[]): void;
  dispose(): void;
};
