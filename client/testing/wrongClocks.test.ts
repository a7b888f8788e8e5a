/*
 * Checks that dates, schedules, events, polls and message times follow the server's clock when the
 * device's clock is wrong. Every night in which the clocks change is combined with every device
 * error. Each case sets the time zone and a fake device clock, then reports the server's time
 * through a response header, and only then calls the functions under test. Modules are imported
 * inside the test, after that setup, and reset between cases.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';

const MINUTE_MS = 60_000;
const DAY_MS = 24 * 60 * MINUTE_MS;

// Makes the imports in the next case load fresh modules, so a time correction kept from one device
// can't leak into another.
beforeEach(() => vi.resetModules());
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllEnvs();
});

/**
 * Nights in which the clocks change. `now` is during the last hour before the change, and `hourLater` is the local
 * time an hour after `now`.
 */
const NIGHTS = [
  {
    night: 'Berlin, back to winter time',
    zone: 'Europe/Berlin',
    now: '2026-10-25T00:10:20.000Z',
    hourLater: '2026-10-25T02:10',
    defaultStart: '2026-10-25T01:30:00.000Z',
    nextMorning: '2026-10-26T08:00:00.000Z',
  },
  {
    night: 'Berlin, on to summer time',
    zone: 'Europe/Berlin',
    now: '2026-03-29T00:10:20.000Z',
    hourLater: '2026-03-29T03:10',
    defaultStart: '2026-03-29T01:30:00.000Z',
    nextMorning: '2026-03-30T07:00:00.000Z',
  },
  {
    night: 'Los Angeles, back to winter time',
    zone: 'America/Los_Angeles',
    now: '2026-11-01T08:40:20.000Z',
    hourLater: '2026-11-01T01:40',
    defaultStart: '2026-11-01T10:00:00.000Z',
    nextMorning: '2026-11-02T17:00:00.000Z',
  },
];

/**
 * `error` is added to the correct time, so a negative one makes the device slow.
 */
const DEVICES = [
  { device: 'a day slow', error: -DAY_MS },
  { device: 'right', error: 0 },
  { device: 'a day fast', error: DAY_MS },
];

test.each(NIGHTS.flatMap(night => DEVICES.map(device => ({ ...night, ...device }))))(
  'uses the correct time if the clock of the device is $device: $night',
  async ({ zone, now, hourLater, defaultStart, nextMorning, error }) => {
    vi.stubEnv('TZ', zone);
    const serverTime = Date.parse(now);
    vi.useFakeTimers({ now: serverTime + error });
    const { updateServerTime, getServerTime } = await import('#core/time/serverTime.ts');
    // `toUTCString` gives the format of the HTTP `Date` header, which has no milliseconds. The
    // times in `NIGHTS` are whole seconds, so nothing is lost.
    const headers = { 'Content-Type': 'application/json', Date: new Date(serverTime).toUTCString() };
    updateServerTime(new Response('{}', { headers }), Date.now());

    const { localToday } = await import('#core/text/format.ts');
    // In the first night, a slow device believes it is October 24, while the right answer is
    // `2026-10-25`.
    expect(localToday()).toBe(hourLater.slice(0, 10));
    const later = await import('#chat/later/scheduleTimes.ts');
    // Adds elapsed time, not clock time: in Berlin, 02:10 is followed by 02:10 again in autumn,
    // and 01:10 by 03:10 in spring.
    const inAnHour = new Date(getServerTime() + later.HOUR_MS);
    expect(later.toDateTimeLocal(inAnHour)).toBe(hourLater);
    // The last preset is 9:00 local time on the next day, which is 08:00 UTC in Berlin's winter
    // and 07:00 in its summer.
    const morning = later.getSchedulePresets(new Date(getServerTime())).at(-1);
    expect(morning?.at.toISOString()).toBe(nextMorning);

    const { toEventForm, toEventInput, findProblem } = await import('#events/wizard/eventForm.ts');
    const { eventWhenLabel } = await import('#events/eventTimes.ts');
    const event = {
      form: { ...toEventForm(undefined), name: 'Tea' },
      channels: [{ id: 'sofa', name: 'Sofa' }],
    };
    const startTime = toEventInput(event)?.startTime ?? '';
    expect([startTime, findProblem(2, event)]).toEqual([defaultStart, null]);
    // From 00:10:20 to 01:30:00 are 1h 19m 40s, which the label rounds up.
    expect(eventWhenLabel({ status: 'Scheduled', startTime })).toBe('Starting in 1h 20m');

    const { isEnded } = await import('#chat/polls/pollRules.ts');
    // One minute either way is far less than the device's error, so comparing with the device's
    // clock would give the same answer for both polls.
    const closing = (ms: number) => ({ closed: false, closesAt: new Date(serverTime + ms).toISOString() });
    const ended = [-MINUTE_MS, MINUTE_MS].map(ms => isEnded(closing(ms), getServerTime()));
    expect(ended).toEqual([true, false]);

    const { formatMessageTime } = await import('#core/text/format.ts');
    expect(formatMessageTime(now)).toMatch(/^Today/);
  },
);
