/*
 * Checks the wording of start times, the default start, the reading of form fields and the two age
 * checks. The clock is frozen before each test, and the expected times are built in the device's
 * own time zone and locale, so the results do not depend on where the tests run.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import {
  defaultEventStart,
  eventWhenLabel,
  getStartFields,
  HALF_HOUR_OPTIONS,
  isNewEvent,
  isPast,
  toIsoDateTime,
} from './eventTimes.ts';

/**
 * Months count from zero, so 2 is March. Days past the end of the month roll over: `at(410, 20)`
 * is 14 April 2027.
 */
const at = (day: number, hour: number, minute = 0) => new Date(2026, 2, day, hour, minute);
const clock = (date: Date) =>
  date.toLocaleTimeString(undefined, { hour: '2-digit', minute: '2-digit', hour12: true });

beforeEach(() => {
  // `at(10, …)` is a Tuesday.
  vi.useFakeTimers({ now: at(10, 14) });
});
afterEach(() => {
  vi.useRealTimers();
});

const weekday = (date: Date) => date.toLocaleDateString(undefined, { weekday: 'long' });
const shortDate = (date: Date) => date.toLocaleDateString(undefined, { day: 'numeric', month: 'short' });
const yearDate = (date: Date) => date.toLocaleDateString(undefined, { dateStyle: 'medium' });
/**
 * Counts from the frozen time of 14:00, and negative seconds lie in the past.
 */
const soon = (seconds: number) => new Date(at(10, 14).getTime() + seconds * 1000);

// The cases sit at the limits. Thirty seconds round up to 1m, 179 minutes still give hours, and
// 181 give a day. Days follow the calendar, so 00:30 is tomorrow though it is 10.5 hours away. Six
// days ahead gives a weekday, seven a date.
test.each([
  [soon(-120), 'Starting soon'],
  [soon(30), 'Starting in 1m'],
  [soon(59 * 60), 'Starting in 59m'],
  [at(10, 16), 'Starting in 2h'],
  [at(10, 16, 59), 'Starting in 2h 59m'],
  [at(10, 17, 1), `Today at ${clock(at(10, 17, 1))}`],
  [at(11, 0, 30), `Tomorrow at ${clock(at(11, 0, 30))}`],
  [at(16, 20), `${weekday(at(16, 20))} at ${clock(at(16, 20))}`],
  [at(17, 20), `${shortDate(at(17, 20))} at ${clock(at(17, 20))}`],
  [at(10 + 400, 20), `${yearDate(at(10 + 400, 20))} at ${clock(at(10 + 400, 20))}`],
])('shows the start of an event on %s as "%s"', (start, label) => {
  expect(eventWhenLabel({ status: 'Scheduled', startTime: start.toISOString() })).toBe(label);
  expect(eventWhenLabel({ status: 'Active', startTime: start.toISOString() })).toBe('Live Now');
});

// An hour is added before rounding up: 14:45 becomes 15:45 and then 16:00, while 14:30 becomes
// 15:30 and stays. 23:50 passes midnight, so the date has to change too.
test.each([
  [at(10, 14, 10), '2026-03-10', '15:30'],
  [at(10, 14, 30), '2026-03-10', '15:30'],
  [at(10, 14, 45), '2026-03-10', '16:00'],
  [at(10, 23, 50), '2026-03-11', '01:00'],
])('an event created on %s starts on %s at %s by default', (now, date, time) => {
  vi.setSystemTime(now);
  expect(getStartFields(defaultEventStart())).toEqual({ date, time });
  expect(HALF_HOUR_OPTIONS().map(option => option.value)).toContain(time);
});

test('date and time fields return a time, or null while one of them is incomplete', () => {
  // 30 February is not rejected but rolls over to 2 March, as the Date constructor does.
  expect(toIsoDateTime('2026-02-30', '10:00')).toBe(new Date(2026, 2, 2, 10).toISOString());
  for (const [date, time] of [
    ['', '10:00'],
    ['2026-02', '10:00'],
    ['2026-02-03', 'ten'],
  ] as const) {
    expect(toIsoDateTime(date, time)).toBeNull();
  }
});

test('a start within the last minute does not count as past', () => {
  expect([null, soon(-60), soon(-61)].map(time => isPast(time?.toISOString() ?? null))).toEqual([
    false,
    false,
    true,
  ]);
});

test('only scheduled events created in the last day are new', () => {
  const createdAt = soon(-60).toISOString();
  expect(isNewEvent({ status: 'Scheduled', createdAt })).toBe(true);
  expect(isNewEvent({ status: 'Active', createdAt })).toBe(false);
  // Exactly 24 hours old, which is no longer new.
  expect(isNewEvent({ status: 'Scheduled', createdAt: at(9, 14).toISOString() })).toBe(false);
});
