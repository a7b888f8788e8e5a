import type { GameActivityGroup } from '../gameActivities.ts';

/**
 * A room's surroundings, as the scene gets them from their builder. All that stands in the way is in the scene's
 * collider group when that returns; textures and models may come later.
 */
export type BuiltRoom = {
  /** Settles when everything that is loaded is in place; rejects when something cannot be had. */
  readonly ready: Promise<void>;
  /** Seen from above, a room shows neither its ceiling nor what hangs from it. */
  setOverview(on: boolean): void;
  /** Moves what moves by itself: flames, dust. `time` is the frame clock in milliseconds. */
  update?(time: number): void;
  /** Shows who plays what, in a room with a board for it. */
  setGameActivities?(groups: readonly GameActivityGroup[]): void;
  dispose(): void;
};
