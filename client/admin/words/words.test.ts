/*
 * Checks the console's wording helpers with fixed inputs: relative times, sizes, the people of an
 * event and device names. The clock is faked before each test and restored after it, so that a
 * time relative to now has one right answer.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { auditWho, deviceLabel } from './auditWords.ts';
import { formatBytes, formatDay, formatRelative } from './formats.ts';

const NOW = Date.parse('2026-03-31T12:00:00Z');
/**
 * Takes fractions, so 0.4 is 24 seconds before NOW, and a negative number gives a time in the
 * future.
 */
const minutesAgo = (minutes: number) => new Date(NOW - minutes * 60_000).toISOString();

beforeEach(() => void vi.useFakeTimers({ now: NOW }));
afterEach(() => void vi.useRealTimers());

// The rows sit on the edges of the wording. 59.6 rounds to 60 minutes and becomes `1 h ago`; 47 h
// 50 min is 2,870 minutes, just under the 2,880 where days begin. From 30 days on a date is shown,
// and formatDay supplies the expected text because it depends on the locale.
test.each([
  [-5, 'Just now'],
  [0.4, 'Just now'],
  [59.4, '59 min ago'],
  [59.6, '1 h ago'],
  [47 * 60 + 50, '48 h ago'],
  [48 * 60, '2 d ago'],
  [30 * 1_440, formatDay(minutesAgo(30 * 1_440))],
])('shows %d minutes ago as %s', (minutes, text) => expect(formatRelative(minutesAgo(minutes))).toBe(text));

test.each([
  [0, '0 B'],
  [1_024, '1 KB'],
  [1_048_576, '1 MB'],
  [1.5 * 1_073_741_824, '1.5 GB'],
])('shows %d bytes as %s', (bytes, text) => expect(formatBytes(bytes)).toBe(text));

test.each([
  ['auth.login', 'ada', 'ada', '@ada'],
  ['admin.user_disabled', 'maya', 'otis', '@maya → @otis'],
  ['auth.login_failed', null, 'otis', '@otis'],
  ['auth.login_failed', null, null, 'Unknown account'],
  ['upload.quota', null, null, 'Unknown'],
])('shows the people of %s (by %s, to %s) as %s', (type, actorName, targetName, text) =>
  expect(auditWho({ type, actorName, targetName })).toBe(text),
);

const CHROME = 'AppleWebKit/537.36 (KHTML, like Gecko) Chrome/142.0.0.0';
// The first two user agents also contain Chrome and Safari, the iPhone one `Mac OS X` and the
// Android one `Linux`, so these rows fail if the pattern tables are put in the wrong order.
test.each([
  [`Mozilla/5.0 (Windows NT 10.0; Win64; x64) ${CHROME} Safari/537.36 Edg/142.0`, 'Edge on Windows'],
  [`Mozilla/5.0 (Windows NT 10.0) ${CHROME} quorvel/2.8.0 Safari/537.36`, 'Quorvel desktop on Windows'],
  ['Mozilla/5.0 (iPhone; CPU iPhone OS 19_0 like Mac OS X) Version/19.0 Safari/604.1', 'Safari on iOS'],
  ['Mozilla/5.0 (Linux; Android 16) Gecko/145.0 Firefox/145.0', 'Firefox on Android'],
  ['okhttp/4.12.0', 'Android app'],
  ['curl/8.9', 'curl'],
  ['', 'Unknown'],
])('shows the user agent %s as %s', (userAgent, text) => expect(deviceLabel(userAgent)).toBe(text));
