import { clock, isSameDay, localDateString, twoDigits } from '#core/format.ts';
import { serverNow } from '#core/serverNow.ts';

const HOUR_MS = 3_600_000;
/** Nobody plans for a moment that is as good as now. */
const TOO_SOON_MS = 300_000;

type SchedulePreset = { readonly text: string; readonly at: Date };

/** The times that are offered. */
export function schedulePresets(now: Date): readonly SchedulePreset[] {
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

/** A local time as a date-and-time field holds it: `2026-03-09T07:05`. */
export const toDateTimeLocal = (date: Date): string =>
  `${localDateString(date)}T${twoDigits(date.getHours())}:${twoDigits(date.getMinutes())}`;

const dayAndTime = new Intl.DateTimeFormat(undefined, {
  weekday: 'short',
  month: 'short',
  day: 'numeric',
  hour: '2-digit',
  minute: '2-digit',
});

/** `Thu, Dec 31, 09:00 AM`. */
export const scheduleDateLabel = (time: string | Date): string => dayAndTime.format(new Date(time));

/** The same, or the time alone when that is today. */
export const scheduleTimeLabel = (time: string): string =>
  isSameDay(time, serverNow()) ? clock.format(new Date(time)) : scheduleDateLabel(time);
