/*
 * Checks the calendar's day arithmetic across month ends, a year's end and a clock change.
 */
import { expect, test } from 'vitest';
import { addMonths, getDayForKey, getMonthWeeks } from './days.ts';

test.each([
  { from: '2026-10-25', key: 'ArrowRight', to: '2026-10-26' }, // This day has 25 hours in much of Europe.
  { from: '2026-03-01', key: 'ArrowLeft', to: '2026-02-28' },
  { from: '2026-12-30', key: 'ArrowDown', to: '2027-01-06' },
  { from: '2026-12-30', key: 'Home', to: '2026-12-28' },
  { from: '2027-01-03', key: 'End', to: '2027-01-03' },
  { from: '2026-03-31', key: 'PageUp', to: '2026-02-28' },
  { from: '2024-02-29', key: 'PageDown', shiftKey: true, to: '2025-02-28' },
])('$key moves from $from to $to', ({ from, key, shiftKey = false, to }) => {
  // Weeks start on Monday here. Home therefore moves from Wednesday, 30 December back two days,
  // and End stays on Sunday, 3 January.
  expect(getDayForKey({ key, shiftKey }, from, 1)).toBe(to);
});

test('shows a month as six full weeks, starting with the first weekday', () => {
  const weeks = getMonthWeeks('2027-02-14', 1);
  expect(weeks.map(week => week[0])).toEqual([
    '2027-02-01',
    '2027-02-08',
    '2027-02-15',
    '2027-02-22',
    '2027-03-01',
    '2027-03-08',
  ]);
  // 1 February 2027 is a Monday, so a week that starts on Sunday begins one day earlier, in
  // January.
  expect(getMonthWeeks('2027-02-14', 0)[0]?.[0]).toBe('2027-01-31');
});

test('adding twelve months returns the same day of the next year', () =>
  expect(addMonths('2026-12-31', 12)).toBe('2027-12-31'));
