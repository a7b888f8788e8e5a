import { readStoredJson, writeStored } from '#core/storage/storage.ts';
import { countDaysBetween, localDateString } from '#core/text/format.ts';

/** `day` is the local date of the last visit, `days` the number of consecutive days with a visit. */
type HomeStreak = { readonly day: string; readonly days: number };

const isStreak = (value: unknown): value is HomeStreak =>
  typeof value === 'object' &&
  value !== null &&
  'day' in value &&
  typeof value.day === 'string' &&
  'days' in value &&
  Number.isInteger(value.days);

/** Returns the streak after a visit today. A gap, a date in the future or unreadable data starts a new one. */
function nextStreak(last: unknown, today: string): HomeStreak {
  if (!isStreak(last)) return { day: today, days: 1 };
  const passed = countDaysBetween(`${last.day}T00:00`, `${today}T00:00`);
  if (passed === 0) return last;
  return { day: today, days: passed === 1 ? last.days + 1 : 1 };
}

/** Records today's visit to the home view. Returns the number of consecutive days with a visit. */
export function bumpHomeStreak(userId: string, today: Date): number {
  const key = `quorvel:streak:${userId}`;
  const streak = nextStreak(readStoredJson(key), localDateString(today));
  writeStored(key, JSON.stringify(streak));
  return streak.days;
}
