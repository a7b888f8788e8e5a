/** What a line was like is forgotten in about this time. */
const FORGET_MS = 5_000;
/** However long some reports take, nobody is shown later than this after the quickest ones. */
const MOST_WAIT_MS = 500;
/** A clock that is off by more has begun anew: one of the two computers slept. */
const NEW_CLOCK_MS = 10_000;

/** What is known of the clock of somebody who reports where they are, and of the line that their reports take. */
export type ReportLine = {
  /** Added to the sender's time it gives the local one. It stays, so that reports lie as far apart as they were sent. */
  readonly offset: number;
  readonly heardAt: number;
  /** How old the last report was when the next one came, in milliseconds: lately at best, and at worst. */
  readonly least: number;
  readonly most: number;
};

/** `difference`: local time of arrival − sender's time of sending. */
export const offsetOf = (line: ReportLine | undefined, difference: number): number =>
  line && Math.abs(difference - line.offset) < NEW_CLOCK_MS ? line.offset : difference;

/** Follows a line that gets worse at once, and one that gets better slowly. */
export function followLine(
  line: ReportLine | undefined,
  { now, offset, age }: { readonly now: number; readonly offset: number; readonly age: number },
): ReportLine {
  if (line?.offset !== offset) return { offset, heardAt: now, least: age, most: age };
  const forgotten = Math.min(1, (now - line.heardAt) / FORGET_MS);
  const least = Math.min(age, line.least + (age - line.least) * forgotten);
  const most = Math.max(age, line.most + (age - line.most) * forgotten);
  return { offset, heardAt: now, least, most: Math.min(most, least + MOST_WAIT_MS) };
}
