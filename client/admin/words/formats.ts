import { getServerTime } from '#core/time/serverTime.ts';

type Time = string | number | null | undefined;

const mediumDate = new Intl.DateTimeFormat(undefined, { dateStyle: 'medium' });
const dateAndTime = new Intl.DateTimeFormat(undefined, { dateStyle: 'medium', timeStyle: 'short' });
const utcDay = new Intl.DateTimeFormat(undefined, { month: 'short', day: 'numeric', timeZone: 'UTC' });

export const formatDateTime = (time: Time): string => (time ? dateAndTime.format(new Date(time)) : 'Never');

export const formatDay = (time: Time): string => (time ? mediumDate.format(new Date(time)) : '—');

/** Formats `2026-03-05` as `Mar 5`, whatever the device's time zone. */
export const utcDayLabel = (day: string): string => utcDay.format(new Date(`${day}T00:00:00Z`));

/** Formats a past time like `5 min ago`, or as a date if it was more than a month ago. */
export function formatRelative(time: Time): string {
  if (!time) return 'Never';
  const minutes = Math.round((getServerTime() - new Date(time).getTime()) / 60_000);
  if (minutes < 1) return 'Just now';
  if (minutes < 60) return `${minutes} min ago`;
  if (minutes < 2_880) return `${Math.round(minutes / 60)} h ago`;
  if (minutes < 43_200) return `${Math.round(minutes / 1_440)} d ago`;
  return formatDay(time);
}

/** Like `formatRelative`, but in lower case, for use inside a sentence. */
export const formatRelativeInside = (time: Time): string => formatRelative(time).toLowerCase();

const GB = 1024 ** 3;
const MB = 1024 ** 2;

export function formatBytes(bytes: number): string {
  if (bytes >= GB) return `${(bytes / GB).toFixed(1)} GB`;
  if (bytes >= MB) return `${Math.round(bytes / MB)} MB`;
  return bytes >= 1024 ? `${Math.round(bytes / 1024)} KB` : `${bytes} B`;
}
