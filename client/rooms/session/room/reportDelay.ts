/** How long it takes to forget earlier delays of a connection. */
const FORGET_MS = 5_000;
/** Maximum extra delay compared to the fastest reports, however slow the other ones are. */
const MAX_EXTRA_DELAY_MS = 500;
/** If a clock is off by more than this, it has started over because one of the two computers slept. */
const NEW_CLOCK_MS = 10_000;

/** What is known about a person's clock, and about the delay of their reports. */
export type ReportDelay = {
  /**
   * Added to the sender's time to get the local time. It stays the same, so that the intervals
   * between reports don't change.
   */
  readonly offset: number;
  readonly receivedAt: number;
  /** The age of the previous report when the next one arrived, in milliseconds: the recent minimum and maximum. */
  readonly least: number;
  readonly most: number;
};

/** `difference` is the local time of arrival minus the sender's time of sending. */
export const getReportOffset = (line: ReportDelay | undefined, difference: number): number =>
  line && Math.abs(difference - line.offset) < NEW_CLOCK_MS ? line.offset : difference;

/** Adapts immediately to a connection that gets worse, and slowly to one that gets better. */
export function updateReportDelay(
  line: ReportDelay | undefined,
  { now, offset, age }: { readonly now: number; readonly offset: number; readonly age: number },
): ReportDelay {
  if (line?.offset !== offset) return { offset, receivedAt: now, least: age, most: age };
  const forgotten = Math.min(1, (now - line.receivedAt) / FORGET_MS);
  const least = Math.min(age, line.least + (age - line.least) * forgotten);
  const most = Math.max(age, line.most + (age - line.most) * forgotten);
  return { offset, receivedAt: now, least, most: Math.min(most, least + MAX_EXTRA_DELAY_MS) };
}
