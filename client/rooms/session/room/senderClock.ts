/** So many reports tell how long somebody's take at present. */
const RECENT = 20;
const DRIFT_MS = 0.5;

/** What is known of one sender's clock: `offset` added to it gives the local one. */
export type SenderClock = { readonly offset: number; readonly recent: readonly number[] };

/**
 * Follows a report that took less time at once, and one that took longer slowly, so that a late one makes nobody jump.
 * When all of them take longer now, it takes the new delay for what it is. `difference`: local time of arrival − sender's
 * time of sending.
 */
export function followClock(clock: SenderClock | undefined, difference: number): SenderClock {
  const recent = [...(clock?.recent ?? []), difference].slice(-RECENT);
  const followed = clock ? Math.min(clock.offset + DRIFT_MS, difference) : difference;
  return { recent, offset: Math.max(followed, Math.min(...recent)) };
}
