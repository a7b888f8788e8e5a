/*
 * Checks that the evening suggestion needs more than five minutes' notice, so 19:54 offers 20:00
 * but 19:55 doesn't, and that tomorrow can cross into a new year.
 */
import { expect, test } from 'vitest';
import { getSchedulePresets, toDateTimeLocal } from './scheduleTimes.ts';

test.each([
  ['2026-12-30T19:54', ['2026-12-30T20:54', '2026-12-30T20:00', '2026-12-31T09:00']],
  ['2026-12-30T19:55', ['2026-12-30T20:55', '2026-12-31T09:00']],
  ['2026-12-31T22:00', ['2026-12-31T23:00', '2027-01-01T09:00']],
])('at %s the suggested times are %j', (now, times) => {
  expect(getSchedulePresets(new Date(now)).map(({ at }) => toDateTimeLocal(at))).toEqual(times);
});
