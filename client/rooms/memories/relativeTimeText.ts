import { getServerTime } from '#core/time/serverTime.ts';

/** Formats the age of a note: `just now`, `5m ago`, `2h ago`, and after a day the date. */
export function relativeTimeText(iso: string): string {
  const minutes = Math.round((getServerTime() - Date.parse(iso)) / 60_000);
  if (minutes < 1) return 'just now';
  if (minutes < 60) return `${minutes}m ago`;
  if (minutes < 1_440) return `${Math.round(minutes / 60)}h ago`;
  return new Date(iso).toLocaleDateString();
}
