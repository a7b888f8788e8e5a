import { clock, createDateFormat, isSameDay, localDateString, padTwoDigits } from '#core/text/format.ts';
import { getServerTime } from '#core/time/serverTime.ts';

const MINUTE_MS = 60_000;
const HOUR_MS = 60 * MINUTE_MS;
/** Minimum time from now to a suggested time. */
const TOO_SOON_MS = 300_000;

type SchedulePreset = { readonly text: string; readonly at: Date };

export function getSchedulePresets(now: Date): readonly SchedulePreset[] {
  const [tonight, tomorrow] = [new Date(now), new Date(now)];
  tonight.setHours(20, 0, 0, 0);
  tomorrow.setDate(now.getDate() + 1);
  tomorrow.setHours(9, 0, 0, 0);
  const hasEvening = tonight.getTime() - now.getTime() > TOO_SOON_MS;
  return [
    { text: 'In 1 hour', at: new Date(now.getTime() + HOUR_MS) },
    ...(hasEvening ? [{ text: 'Tonight at 8 PM', at: tonight }] : []),
    { text: 'Tomorrow at 9 AM', at: tomorrow },
  ];
}

/** Formats a local time for a date-and-time field: `2026-03-09T07:05`. */
export const toDateTimeLocal = (date: Date): string =>
  `${localDateString(date)}T${padTwoDigits(date.getHours())}:${padTwoDigits(date.getMinutes())}`;

/** Returns the time that the field suggests: an hour from now, without seconds, which the field can't show. */
export const getSuggestedTime = (now: Date): Date =>
  new Date(Math.floor(now.getTime() / MINUTE_MS) * MINUTE_MS + HOUR_MS);

/**
 * Returns the time in the field. When the clocks go back, an hour occurs twice. So if the field still contains the
 * suggested time, that exact time is returned.
 */
export const parseChosenTime = (text: string, suggested: Date): Date =>
  text === toDateTimeLocal(suggested) ? suggested : new Date(text);

/** Returns the earliest time for the field. When the clocks go back, a later time can have an earlier text. */
export function getEarliestText(now: Date, chosen: Date): string {
  const [earliest, text] = [toDateTimeLocal(now), toDateTimeLocal(chosen)];
  return chosen > now && text < earliest ? text : earliest;
}

/** Formats a time, such as `Thu, Dec 31, 09:00 AM`. */
export const scheduleDateLabel = createDateFormat({
  weekday: 'short',
  month: 'short',
  day: 'numeric',
  hour: '2-digit',
  minute: '2-digit',
});

/** Like `scheduleDateLabel`, but returns only the time if it is today. */
export const scheduleTimeLabel = (time: string): string =>
  isSameDay(time, getServerTime()) ? clock.format(new Date(time)) : scheduleDateLabel(time);
