/**
 * Returns the time that has passed since `time`, including time asleep. Infinite if the device's clock was set back since.
 */
export function getMsSince(time: number): number {
  const ms = Date.now() - time;
  return ms < 0 ? Number.POSITIVE_INFINITY : ms;
}
