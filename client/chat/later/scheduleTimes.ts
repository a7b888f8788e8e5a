import { clock, datesWith, isSameDay, localDateString, twoDigits } from '#core/format.ts';
import { serverNow } from '#core/time/serverNow.ts';

const MINUTE_MS = 60_000;
const HOUR_MS = 60 * MINUTE_MS;
/** Times nearer than this are not offered. */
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

/** What such a field suggests: an hour from now, without the seconds that it cannot hold. */
export const suggestedTime = (now: Date): Date =>
  new Date(Math.floor(now.getTime() / MINUTE_MS) * MINUTE_MS + HOUR_MS);

/** The moment in such a field. What is suggested stays that: when the clocks go back, its text can also mean an hour before. */
export const momentIn = (text: string, suggested: Date): Date =>
  text === toDateTimeLocal(suggested) ? suggested : new Date(text);

/** The earliest text for such a field. When the clocks go back, a later moment can have an earlier one. */
export function earliestText(now: Date, chosen: Date): string {
  const [earliest, text] = [toDateTimeLocal(now), toDateTimeLocal(chosen)];
  return chosen > now && text < earliest ? text : earliest;
}

/** `Thu, Dec 31, 09:00 AM`. */
export const scheduleDateLabel = datesWith({
  weekday: 'short',
  month: 'short',
  day: 'numeric',
  hour: '2-digit',
  minute: '2-digit',
});

/** The same, or the time alone when that is today. */
export const scheduleTimeLabel = (time: string): string =>
  isSameDay(time, serverNow()) ? clock.format(new Date(time)) : scheduleDateLabel(time);
