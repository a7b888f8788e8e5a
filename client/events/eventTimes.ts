import type { ServerEvent } from '#contract/places/events.ts';
import { countDaysBetween, localDateString, padTwoDigits, shortDate } from '#core/text/format.ts';
import { getServerTime } from '#core/time/serverTime.ts';

/** Times of server events, by the server's clock and the device's calendar. */

const MINUTE_MS = 60_000;
const DAY_MS = 86_400_000;

const time12 = new Intl.DateTimeFormat(undefined, { hour: '2-digit', minute: '2-digit', hour12: true });
const weekday = new Intl.DateTimeFormat(undefined, { weekday: 'long' });

export const formatTime12 = (date: Date): string => time12.format(date);

/** Formats a time like `09:30`, the format of time fields. */
const formatClockValue = (date: Date) =>
  `${padTwoDigits(date.getHours())}:${padTwoDigits(date.getMinutes())}`;

/** Start times to choose from, in steps of half an hour. */
export function HALF_HOUR_OPTIONS(): { readonly value: string; readonly text: string }[] {
  return Array.from({ length: 48 }, (_, index) => {
    const time = new Date(2000, 0, 1, 0, index * 30);
    return { value: formatClockValue(time), text: formatTime12(time) };
  });
}

/** Returns the default start of a new event: about an hour from now, on the hour or half hour. */
export function defaultEventStart(): string {
  const inAnHour = Math.floor(getServerTime() / MINUTE_MS + 60) * MINUTE_MS;
  const minutes = new Date(inAnHour).getMinutes();
  // Adds to the timestamp instead of the time of day, which occurs twice when the clocks go back.
  return new Date(inAnHour + ((minutes <= 30 ? 30 : 60) - minutes) * MINUTE_MS).toISOString();
}

/** Returns the values of the date and time fields for a time, in the device's time zone. */
export function getStartFields(moment: string): { readonly date: string; readonly time: string } {
  const start = new Date(moment);
  return { date: localDateString(start), time: formatClockValue(start) };
}

/** Combines the values of a date field and a time field. Null if one of them is incomplete. */
export function toIsoDateTime(date: string, time: string): string | null {
  if (!date || !time) return null;
  const [year = Number.NaN, month = Number.NaN, day = Number.NaN] = date.split('-').map(Number);
  const [hour = Number.NaN, minute = Number.NaN] = time.split(':').map(Number);
  const moment = new Date(year, month - 1, day, hour, minute);
  return Number.isNaN(moment.getTime()) ? null : moment.toISOString();
}

/** Describes when an event starts, such as "Starting in 5m" or "Live Now". */
export function eventWhenLabel({ status, startTime }: Pick<ServerEvent, 'status' | 'startTime'>): string {
  if (status === 'Active') return 'Live Now';
  const start = new Date(startTime);
  const minutes = Math.round((start.getTime() - getServerTime()) / MINUTE_MS);
  if (minutes <= 0) return 'Starting soon';
  if (minutes < 60) return `Starting in ${minutes}m`;
  if (minutes < 180) {
    const rest = minutes % 60;
    return `Starting in ${Math.floor(minutes / 60)}h${rest ? ` ${rest}m` : ''}`;
  }
  const days = countDaysBetween(getServerTime(), start);
  const day = ['Today', 'Tomorrow'][days] ?? (days < 7 ? weekday.format(start) : shortDate(start));
  return `${day} at ${formatTime12(start)}`;
}

/** True if a chosen start has passed. Allows a minute, because the fields have no seconds. */
export const isPast = (time: string | null): boolean =>
  time !== null && new Date(time).getTime() < getServerTime() - MINUTE_MS;

export const isNewEvent = ({ status, createdAt }: Pick<ServerEvent, 'status' | 'createdAt'>): boolean =>
  status === 'Scheduled' && getServerTime() - new Date(createdAt).getTime() < DAY_MS;
