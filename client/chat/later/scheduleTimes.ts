import { clock, createDateFormat, isSameDay, localDateString, padTwoDigits } from '#core/text/format.ts';
import { getServerTime } from '#core/time/serverTime.ts';

export const HOUR_MS = 3_600_000;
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
