import { getServerTime } from '../time/serverTime.ts';

/** An ISO text, a time stamp or a date. */
type Time = string | number | Date;

const MINUTE_MS = 60_000;
const DAY_MS = 86_400_000;

// Created once, because creating a format takes longer than rendering a whole message.
/** `March 4, 2026`. */
export const longDate = new Intl.DateTimeFormat(undefined, {
  year: 'numeric',
  month: 'long',
  day: 'numeric',
});
const mediumDate = new Intl.DateTimeFormat(undefined, { year: 'numeric', month: 'short', day: 'numeric' });
/** The time of day in the user's format. */
export const clock = new Intl.DateTimeFormat(undefined, { timeStyle: 'short' });

/** From about this many days on, a day and month could be mistaken for those of another year. */
const FAR_DAYS = 300;

/** Creates a date format that adds the year if it could be unclear. */
export function createDateFormat(parts: Intl.DateTimeFormatOptions) {
  const near = new Intl.DateTimeFormat(undefined, parts);
  const far = new Intl.DateTimeFormat(undefined, { year: 'numeric', ...parts });
  return (time: Time, now: Time = getServerTime()): string =>
    (Math.abs(countDaysBetween(time, now)) > FAR_DAYS ? far : near).format(new Date(time));
}

/** `Mar 4`. */
export const shortDate = createDateFormat({ month: 'short', day: 'numeric' });
/** `Mar 4, 02:05 PM`, for pins and reminders. */
export const shortDateTime = createDateFormat({
  month: 'short',
  day: 'numeric',
  hour: '2-digit',
  minute: '2-digit',
});

/** Formats a day such as `2026-03-04`. Returns any other text unchanged. */
export function formatDateString(text: string, write: (day: Date) => string): string {
  const day = new Date(`${text}T00:00:00`);
  return Number.isNaN(day.getTime()) ? text : write(day);
}

export const padTwoDigits = (part: number): string => String(part).padStart(2, '0');

const minutesSince = (time: Time) => (getServerTime() - new Date(time).getTime()) / MINUTE_MS;

/** Number of calendar days between two times, in the local time zone. Negative if `to` is earlier. */
export function countDaysBetween(from: Time, to: Time): number {
  const midnight = (time: Time) => new Date(time).setHours(0, 0, 0, 0);
  // Rounded, because a day with a clock change has 23 or 25 hours.
  return Math.round((midnight(to) - midnight(from)) / DAY_MS);
}

export const isSameDay = (a: Time, b: Time): boolean => countDaysBetween(a, b) === 0;

/** `Today`, `Yesterday` or the date, to separate the days of a conversation. */
export function dayLabel(time: Time, now: Time = getServerTime()): string {
  const daysAgo = countDaysBetween(time, now);
  if (daysAgo === 0) return 'Today';
  if (daysAgo === 1) return 'Yesterday';
  return longDate.format(new Date(time));
}

/** When a message was sent: `Today at 2:05 PM`. */
export function formatMessageTime(time: Time, now: Time = getServerTime()): string {
  const date = new Date(time);
  const day = ['Today', 'Yesterday'][countDaysBetween(date, now)] ?? mediumDate.format(date);
  return `${day} at ${clock.format(date)}`;
}

/** `5m ago`, rounded down. The largest unit is weeks. */
export function minutesAgo(minutes: number): string {
  const hours = Math.floor(minutes / 60);
  const days = Math.floor(hours / 24);
  if (hours < 1) return `${Math.floor(minutes)}m ago`;
  if (days < 1) return `${hours}h ago`;
  return days < 7 ? `${days}d ago` : `${Math.floor(days / 7)}w ago`;
}

/** Like `minutesAgo`, for a time. Anything less than two minutes ago is `Just now`. */
export function timeAgo(time: Time): string {
  const minutes = minutesSince(time);
  return minutes < 2 ? 'Just now' : minutesAgo(minutes);
}

/** How long ago something on the home view happened: `5m ago`. Rounded, and at least `1m ago`. */
export function agoShort(time: Time): string {
  const minutes = Math.max(1, Math.round(minutesSince(time)));
  return `${compactMinutes(minutes)} ago`;
}

/** Like `agoShort`, for narrow layouts: `now`, `5m`, `2h`, `3d`. Empty without a time. */
export function compactAgo(time: Time | null | undefined): string {
  if (!time) return '';
  const minutes = Math.round(minutesSince(time));
  return minutes < 1 ? 'now' : compactMinutes(minutes);
}

function compactMinutes(minutes: number): string {
  if (minutes < 60) return `${minutes}m`;
  return minutes < 1440 ? `${Math.round(minutes / 60)}h` : `${Math.round(minutes / 1440)}d`;
}

/** `3 servers`, `1 server`. */
export const formatCount = (count: number, one: string, many = `${one}s`): string =>
  `${count} ${count === 1 ? one : many}`;

/** A duration in words: `1 hour 2 minutes`. */
export function formatDuration(seconds: number): string {
  const whole = Math.floor(seconds);
  if (whole < 5) return 'a few seconds';
  const parts = [
    [Math.floor(whole / 3600), 'hour'],
    [Math.floor(whole / 60) % 60, 'minute'],
    [whole % 60, 'second'],
  ] as const;
  return parts
    .filter(([count]) => count > 0)
    .map(([count, unit]) => formatCount(count, unit))
    .join(' ');
}

/** Playtime: `2h 5m`. */
export function formatMinutes(minutes: number): string {
  if (minutes < 1) return '<1m';
  const whole = Math.floor(minutes);
  if (whole < 60) return `${whole}m`;
  const rest = whole % 60;
  return `${Math.floor(whole / 60)}h${rest ? ` ${rest}m` : ''}`;
}

const RIGHT_TO_LEFT = /[\u0590-\u08ff\ufb1d-\ufdff\ufe70-\ufefc]/;

/** Adds bidi isolates around a right-to-left name, which would otherwise also reverse the text next to it. */
const isolateName = (name: string): string => (RIGHT_TO_LEFT.test(name) ? `\u2068${name}\u2069` : name);

/** Like `isolateName`, for a file name. Its extension stays at the end in every script. */
export const formatFileName = (name: string): string => isolateName(name).replace('\u2068', '\u2066');

export const joinNames = (names: readonly string[], between = ', '): string =>
  names.map(isolateName).join(between);

/** `Ann`, `Ann and Bob`, `Ann, Bob and Cem`. */
export const formatList = (names: readonly string[]): string =>
  [joinNames(names.slice(0, -1)), joinNames(names.slice(-1))].filter(Boolean).join(' and ');

/** The people who reacted in a direct conversation: `You, Mira`. */
export const namesWithYou = (userIds: readonly string[], myId: string, otherName: string): string =>
  joinNames(userIds.map(id => (id === myId ? 'You' : otherName)));

/** The local date in the format of date fields: `2026-03-09`. */
export function localDateString(date: Date): string {
  return `${date.getFullYear()}-${padTwoDigits(date.getMonth() + 1)}-${padTwoDigits(date.getDate())}`;
}

/** Today's date for date fields, in the user's time zone but by the server's clock. */
export const localToday = (): string => localDateString(new Date(getServerTime()));

/** A playing time: `1:02:05` or `1:05`. Empty if it is unknown. */
export function formatHms(seconds: number | null | undefined): string {
  if (!seconds || seconds < 0) return '';
  const whole = Math.floor(seconds);
  const hours = Math.floor(whole / 3600);
  const minutes = Math.floor(whole / 60) % 60;
  return `${hours ? `${hours}:${padTwoDigits(minutes)}` : minutes}:${padTwoDigits(whole % 60)}`;
}
