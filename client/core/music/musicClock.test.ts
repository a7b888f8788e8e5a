/*
 * Checks the arithmetic of the play clock with made-up times, so no test has to wait. Each case
 * passes a series of bot states through `getUpdatedClock`, every result feeding the next call, and
 * then reads the played seconds at a chosen end.
 */
import { expect, test } from 'vitest';
import { getPlayedSeconds, getUpdatedClock, type PlayClock } from './musicClock.ts';

const song = {
  title: 'Song',
  webpageUrl: 'https://example.org/song',
  requestedBy: 'maya',
  requestedByName: 'Maya',
};

/** Returns how many seconds have played at `end`, after the bot has sent these states. All times are in seconds. */
function playedAfter(end: number, ...states: [at: number, paused: boolean, requestedBy?: string][]) {
  let clock: PlayClock | undefined;
  for (const [at, paused, requestedBy = 'maya'] of states) {
    clock = getUpdatedClock(clock, { current: { ...song, requestedBy }, paused }, at * 1_000) ?? undefined;
  }
  return clock && getPlayedSeconds(clock, end * 1_000);
}

// In the second case the pause lasts from 5 to 15, so 30 - 0 - 10 gives 20. While still paused,
// the first `pausedAt` of 5 stays, whatever later states repeat.
test.each([
  ['playing', playedAfter(30, [0, false]), 30],
  ['a pause does not count', playedAfter(30, [0, false], [5, true], [15, false]), 20],
  ['still paused', playedAfter(30, [0, false], [5, true], [8, true]), 5],
  ['a repeated state changes nothing', playedAfter(30, [0, false], [5, false]), 30],
  ['the song restarts when someone else requests it', playedAfter(30, [0, false], [20, false, 'sam']), 10],
  ['first seen paused', playedAfter(30, [0, true], [10, false]), 20],
])('counts the played seconds: %s', (_case, played, expected) => expect(played).toBe(expected));

test('returns no clock without a track', () => {
  expect(getUpdatedClock(undefined, { current: null, paused: false }, 0)).toBeNull();
});
