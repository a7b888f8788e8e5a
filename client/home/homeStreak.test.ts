// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest';
import { bumpHomeStreak } from './homeStreak.ts';

afterEach(() => {
  vi.useRealTimers();
});

// The columns are a description, the stored JSON and the streak expected after today's visit.
test.each([
  ['nothing', null, 1],
  ['today', '{"day":"2026-03-30","days":4}', 4],
  ['yesterday, across a clock change', '{"day":"2026-03-29","days":4}', 5],
  ['a gap', '{"day":"2026-03-27","days":4}', 1],
  ['tomorrow', '{"day":"2026-03-31","days":4}', 1],
  ['something unreadable', '{"day', 1],
  ['something else', '{"day":"2026-03-29","days":"4"}', 1],
])(
  'if the last stored visit is %s, a visit today continues or restarts the streak, and a visit tomorrow continues it',
  (_what, stored, days) => {
    // Clocks in Berlin go forward on 29 March 2026, so that day has 23 hours and must still count
    // as a whole one.
    vi.stubEnv('TZ', 'Europe/Berlin');
    vi.useFakeTimers({ now: new Date(2026, 2, 30, 0, 30) });
    localStorage.clear();
    if (stored) localStorage.setItem('quorvel:streak:me', stored);
    expect(bumpHomeStreak('me', new Date())).toBe(days);
    // Almost 47 hours after the first visit, but on the next calendar day, so the streak grows by
    // one.
    vi.setSystemTime(new Date(2026, 2, 31, 23, 30));
    expect(bumpHomeStreak('me', new Date())).toBe(days + 1);
    vi.unstubAllEnvs();
  },
);
