/** A part of the scene. Every frame updates the parts one after the other, and each part cleans up after itself. */
export type ScenePart = {
  /** `step` is the time since the last frame in seconds, `now` the page's monotonic clock in milliseconds. */
  update(step: number, now: number): void;
  dispose(): void;
};
