/** How long ago that was by the clock, which goes on while the device sleeps. Where it was put back since: long ago. */
export function getMsSince(time: number): number {
  const ms = Date.now() - time;
  return ms < 0 ? Number.POSITIVE_INFINITY : ms;
}
