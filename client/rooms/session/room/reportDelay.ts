/** Time after which earlier delays of a connection hardly count any more. */
const FORGET_MS = 5_000;
/** Maximum extra delay compared to the fastest reports, however slow the other ones are. */
const MAX_EXTRA_DELAY_MS = 500;
/** If a clock is off by more than this, it has been reset, because one of the two computers slept. */
const NEW_CLOCK_MS = 10_000;

/** The offset of a person's clock, and the recent delays of their reports. */
export type ReportDelay = {
  /**
   * Added to the sender's time to get the local time. Doesn't change, so that the intervals between reports stay the same.
   */
  readonly offset: number;
  readonly receivedAt: number;
  /** The recent minimum and maximum age of a person's last known position when a report arrived, in milliseconds. */
  readonly least: number;
  readonly most: number;
};

/** `difference` is the local time of arrival minus the sender's time of sending. */
export const getReportOffset = (previous: ReportDelay | undefined, difference: number): number =>
  previous && Math.abs(difference - previous.offset) < NEW_CLOCK_MS ? previous.offset : difference;

/** Adapts immediately to a connection that gets worse, and slowly to one that gets better. */
export function updateReportDelay(
  previous: ReportDelay | undefined,
  { now, offset, age }: { readonly now: number; readonly offset: number; readonly age: number },
): ReportDelay {
  if (previous?.offset !== offset) return { offset, receivedAt: now, least: age, most: age };
  const forgotten = Math.min(1, (now - previous.receivedAt) / FORGET_MS);
  const least = Math.min(age, previous.least + (age - previous.least) * forgotten);
  const most = Math.max(age, previous.most + (age - previous.most) * forgotten);
  return { offset, receivedAt: now, least, most: Math.min(most, least + MAX_EXTRA_DELAY_MS) };
}
