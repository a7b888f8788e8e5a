/**
 * A day as `YYYY-MM-DD`, the format of date fields. Days have no time zone, so all calculations use UTC. Otherwise a day
 * could be skipped or repeated when clocks change.
 */
export type Day = string;

const DAY_MS = 86_400_000;

/** The last day that the server and the calendar support. Browsers also accept years with six digits. */
export const LAST_DAY: Day = '9999-12-31';

export const toDate = (day: Day): Date => new Date(`${day}T00:00:00Z`);
const toDay = (date: Date): Day => date.toISOString().slice(0, -'T00:00:00.000Z'.length);

/** Returns false after `LAST_DAY`, because later years have more digits. */
export const isDay = (text: string): boolean =>
  /^\d{4}-\d\d-\d\d$/.test(text) && !Number.isNaN(toDate(text).getTime());

const addDays = (day: Day, days: number): Day => toDay(new Date(toDate(day).getTime() + days * DAY_MS));

/** Returns the same day of another month, or the last day if that month is shorter. */
export function addMonths(day: Day, months: number): Day {
  const date = toDate(day);
  const year = date.getUTCFullYear();
  const month = date.getUTCMonth() + months;
  const length = new Date(Date.UTC(year, month + 1, 0)).getUTCDate();
  return toDay(new Date(Date.UTC(year, month, Math.min(date.getUTCDate(), length))));
}

/** Number of days since the start of the week. Weeks start on `weekStart`, where 0 is Sunday. */
const getDaysIntoWeek = (day: Day, weekStart: number) => (toDate(day).getUTCDay() - weekStart + 7) % 7;

/** Returns the six weeks that contain a month. Always six, so that the calendar keeps its height. */
export function getMonthWeeks(day: Day, weekStart: number): readonly (readonly Day[])[] {
  const first = `${day.slice(0, 8)}01`;
  const start = addDays(first, -getDaysIntoWeek(first, weekStart));
  return Array.from({ length: 6 }, (_, week) =>
    Array.from({ length: 7 }, (_, weekday) => addDays(start, week * 7 + weekday)),
  );
}

/** Returns the day that a key moves to. Arrows move by days and weeks, page keys by months, and with shift by years. */
export function getDayForKey(
  { key, shiftKey }: { key: string; shiftKey: boolean },
  day: Day,
  weekStart: number,
): Day | undefined {
  switch (key) {
    case 'ArrowLeft':
      return addDays(day, -1);
    case 'ArrowRight':
      return addDays(day, 1);
    case 'ArrowUp':
      return addDays(day, -7);
    case 'ArrowDown':
      return addDays(day, 7);
    case 'Home':
      return addDays(day, -getDaysIntoWeek(day, weekStart));
    case 'End':
      return addDays(day, 6 - getDaysIntoWeek(day, weekStart));
    case 'PageUp':
      return addMonths(day, shiftKey ? -12 : -1);
    case 'PageDown':
      return addMonths(day, shiftKey ? 12 : 1);
    default:
      return undefined;
  }
}
