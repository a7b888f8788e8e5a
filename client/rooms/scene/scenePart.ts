/** A part of the scene. The frame calls one after the other; each cleans up after itself. */
export type ScenePart = {
  /** `step` is the time since the last frame in seconds, `now` the page's monotonic clock in milliseconds. */
  update(step: number, now: number): void;
  dispose(): void;
};
