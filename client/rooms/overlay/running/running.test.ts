/*
 * Tests the volume rules and the status line on their own, without a server, a scene or a session.
 */
import { afterEach, expect, test, vi } from 'vitest';
import type { RoomAvatar } from '#contract/loungeHub.ts';
import { getNearness } from './nearness.ts';
import { createStatusLine } from './statusLine.ts';

afterEach(() => {
  vi.useRealTimers();
});

const avatar = (userId: string, x: number): RoomAvatar => ({
  connectionId: userId,
  userId,
  x,
  z: 0,
  heading: 0,
  seat: null,
  sentAt: 0,
  appearance: null,
  usingTablet: false,
  decorating: false,
});

// Theo is also listed for the music, but his avatar at distance 10 decides, which gives 0.35. The
// bot has no avatar, so its 0.25 comes from the record player at distance 9.
test('people far away are quiet, and the music bot plays from the record player', () => {
  const self = avatar('sam', 0);
  const result = getNearness({
    self,
    avatars: [self, avatar('ines', 2), avatar('theo', 10)],
    music: { from: { x: 9, z: 0 }, by: ['bot', 'theo'] },
  });
  expect(Object.fromEntries(result)).toEqual({
    sam: 1,
    ines: 1,
    theo: expect.closeTo(0.35),
    bot: expect.closeTo(0.25),
  });
});

test.each([
  ['That did not work. Please try again.', ''],
  ['Joining lounge...', 'Joining lounge...'],
  ['Reconnecting...', 'Reconnecting...'],
  [
    '3D rendering stopped. Close the lounge to return to the regular voice view.',
    '3D rendering stopped. Close the lounge to return to the regular voice view.',
  ],
])('after a few seconds, the status "%s" becomes "%s"', (text, later) => {
  // Has to come before `createStatusLine`, so that its timer is a fake one and the five seconds
  // pass at once.
  vi.useFakeTimers();
  let shown = '';
  createStatusLine(now => {
    shown = now;
  }).update(text);
  expect(shown).toBe(text);
  vi.advanceTimersByTime(5_000);
  expect(shown).toBe(later);
});
