/*
 * Compares the texts for durations, dates, names and past times with fixed examples. The functions
 * that read the clock run under fake timers, which stand at 14:00 local time on 10 March 2026.
 * Some expected texts are made with the machine's own locale, because the functions use it too.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import {
  agoShort,
  compactAgo,
  dayLabel,
  formatDateString,
  formatDuration,
  formatHms,
  formatList,
  formatMessageTime,
  formatMinutes,
  namesWithYou,
  shortDate,
  shortDateTime,
  timeAgo,
} from './format.ts';

// Fractions are cut off first, so 4.9 counts as 4 and stays below the limit of 5. Units with a
// count of 0 are left out: 3601 has no minutes.
test.each([
  [-3, 'a few seconds'],
  [4.9, 'a few seconds'],
  [59.9, '59 seconds'],
  [60, '1 minute'],
  [3601, '1 hour 1 second'],
  [7260, '2 hours 1 minute'],
])('formats %d seconds as "%s"', (seconds, text) => expect(formatDuration(seconds)).toBe(text));

test.each([
  [0, '<1m'],
  [59, '59m'],
  [120, '2h'],
  [125, '2h 5m'],
])('formats %d minutes of playtime as "%s"', (minutes, text) => expect(formatMinutes(minutes)).toBe(text));

test.each([
  [null, ''],
  [0, ''],
  [65, '1:05'],
  [3725, '1:02:05'],
])('formats a track of %s seconds as "%s"', (seconds, text) => expect(formatHms(seconds)).toBe(text));

test('a date includes the year only if it is many months away', () => {
  const newYear = '2027-01-01T12:00';
  // Only 12 days away, although in another calendar year. The date below is 377 days away, beyond
  // the limit of 300.
  expect(shortDateTime('2026-12-20T12:00', newYear)).not.toMatch(/2026/);
  expect(shortDateTime('2025-12-20T12:00', newYear)).toMatch(/2025/);
});

test.each([
  ['2026-12-20', 'Dec 20'],
  ['soon', 'soon'],
])('formats the day "%s" as "%s"', (day, text) => {
  // The fixed second date keeps the result independent of the day the test runs. `soon` gives an
  // invalid date, so the callback isn't called for it.
  expect(formatDateString(day, date => shortDate(date, '2026-12-31'))).toBe(text);
});

test('calls the user "You" in a list of names, and keeps right-to-left names in order', () => {
  expect(namesWithYou(['me', 'mira'], 'me', 'Mira')).toBe('You, Mira');
  expect(formatList(['נועם', 'محمد', 'Kofi'])).toBe('\u2068נועם\u2069, \u2068محمد\u2069 and Kofi');
});

describe('times', () => {
  const now = new Date(2026, 2, 10, 14, 0);
  beforeEach(() => {
    vi.useFakeTimers({ now });
  });
  afterEach(() => {
    vi.useRealTimers();
  });

  const minute = 60_000;
  test.each([
    [-60 * minute, 'Just now'],
    [2 * minute - 1, 'Just now'],
    [2 * minute, '2m ago'],
    [60 * minute, '1h ago'],
    [47 * 60 * minute, '1d ago'],
    [7 * 24 * 60 * minute, '1w ago'],
  ])('%d ms ago reads %s', (ago, text) => expect(timeAgo(now.getTime() - ago)).toBe(text));

  // These two round instead of cutting off. 23.6 hours are 1416 minutes, still below 1440, so they
  // read `24h` and not `1d`. 36 hours are 1.5 days and become `2d`.
  test.each([
    [0.4, 'now', '1m ago'],
    [59.6, '1h', '1h ago'],
    [23.6 * 60, '24h', '24h ago'],
    [36 * 60, '2d', '2d ago'],
  ])('on the home view, %d minutes ago reads %s or %s', (minutes, compact, long) => {
    const time = now.getTime() - minutes * minute;
    expect([compactAgo(time), agoShort(time)]).toEqual([compact, long]);
  });

  const clock = (date: Date) => date.toLocaleTimeString(undefined, { timeStyle: 'short' });
  // Calendar days count, not hours: 23:00 is still ahead of the fake time, but is `Today`.
  test.each([
    ['Today', new Date(2026, 2, 10, 23, 0)],
    ['Yesterday', new Date(2026, 2, 9, 23, 59)],
    [
      new Date(2025, 2, 10).toLocaleDateString(undefined, { dateStyle: 'medium' }),
      new Date(2025, 2, 10, 9, 5),
    ],
  ])('shows the day of a message as %s', (day, date) => {
    expect(formatMessageTime(date.toISOString())).toBe(`${day} at ${clock(date)}`);
  });

  test('finds the right "Yesterday" after a clock change', () => {
    vi.stubEnv('TZ', 'Europe/Berlin');
    // The night before 29 March 2026 is an hour short there.
    vi.setSystemTime(new Date(2026, 2, 30, 0, 30));
    // These midnights are 23 hours apart, and 23 / 24 is rounded to 1. Rounded down, it would be 0
    // and read `Today`.
    expect(dayLabel(new Date(2026, 2, 29, 0, 10))).toBe('Yesterday');
    expect(dayLabel(new Date(2026, 2, 31, 0, 10))).not.toBe('Yesterday');
    vi.unstubAllEnvs();
  });
});
