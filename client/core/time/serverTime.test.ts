/*
 * Checks how the difference between the server's clock and the device's is worked out from the
 * `Date` headers of responses. Fake timers stand for the device's clock, and `answer` makes a
 * header that is ahead of it or behind it by a chosen time.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';

const DAY_MS = 86_400_000;
const START = Date.parse('2026-12-30T20:00:00.400Z');

beforeEach(() => {
  // The difference is kept in a variable of the module. Without a fresh module for each test, it
  // would carry over to the next one.
  vi.resetModules();
  vi.useFakeTimers({ now: START });
});
afterEach(() => void vi.useRealTimers());

/** Creates a response from a server whose clock is this many ms ahead of the device's. */
const answer = (ahead: number, type = 'application/json; charset=utf-8') =>
  new Response('{}', {
    headers: { 'Content-Type': type, Date: new Date(Date.now() + ahead).toUTCString() },
  });

test.each([
  { device: 'a day slow', ahead: DAY_MS },
  { device: 'right', ahead: 0 },
  { device: 'a day fast', ahead: -DAY_MS },
])(
  'gets closer to the server time with each response, on a device whose clock is $device',
  async ({ ahead }) => {
    const { updateServerTime, getServerTime } = await import('./serverTime.ts');
    /** Difference between the calculated time and the server's. */
    const error = () => getServerTime() - Date.now() - ahead;
    const errors = [];
    // How long the request and the response take, in ms. Some connections are slow, and some responses are delayed.
    for (const [there, back] of [
      [4_000, 2_500],
      [30, 40],
      [20, 9_000],
      [700, 10],
      [15, 15],
      [300, 1_200],
    ] as const) {
      const sentAt = Date.now();
      vi.advanceTimersByTime(there);
      // Created between the two waits, so the header is already `back` ms old when the response is
      // read.
      const given = answer(ahead);
      vi.advanceTimersByTime(back);
      updateServerTime(given, sentAt);
      errors.push(Math.abs(error()));
      vi.advanceTimersByTime(7_777);
    }
    // The error may stay the same but never grow. On the device that is a day fast, the first
    // response leaves 2000 + 4000 - 400 = 5600 ms, the second 2000 + 30 - 707 = 1323 ms.
    expect(errors).toEqual(errors.toSorted((one, other) => other - one));
    expect(errors.at(-1)).toBeLessThan(2_000);
  },
);

test('ignores the time of a captive portal that answers instead of the server', async () => {
  const { updateServerTime, getServerTime } = await import('./serverTime.ts');
  updateServerTime(answer(-20_000 * DAY_MS, 'text/html'), Date.now());
  updateServerTime(new Response('{}'), Date.now());
  expect(getServerTime()).toBe(START);
});

test('after the device’s clock is corrected, the next response sets the right time, even if it was already on its way', async () => {
  const { updateServerTime, getServerTime } = await import('./serverTime.ts');
  updateServerTime(answer(-DAY_MS), Date.now());
  const sentAt = Date.now();
  // `sentAt` is now in the future, so `getMsSince` returns infinity and the range has no upper
  // end. The old difference of about minus a day is then raised to -400 ms.
  vi.setSystemTime(START - DAY_MS);
  updateServerTime(answer(0), sentAt);
  expect(Math.abs(getServerTime() - Date.now())).toBeLessThan(2_000);
});
