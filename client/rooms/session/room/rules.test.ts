/*
 * Checks what people read when a room request fails, and how the estimate of a sender's clock
 * reacts to late and lasting delays.
 */
import { expect, test } from 'vitest';
import { roomErrorMessage } from '../roomErrorMessage.ts';
import { followClock, type SenderClock } from './senderClock.ts';

const invoking = "An unexpected error occurred invoking 'Emote' on the server.";

test.each([
  [`${invoking} HubException: Method does not exist.`, /^The running server is out of date\./],
  [`${invoking} HubException: Please wait before using that room action.`, /^$/],
  [`${invoking} HubException: The queue is full.`, /^The queue is full\.$/],
  ['It is not your turn.', /^It is not your turn\.$/],
  [invoking, /^That did not work\. Please try again\.$/],
  ['', /^That did not work\. Please try again\.$/],
])('people read of "%s" what helps them', (message, shown) => {
  expect(roomErrorMessage(new Error(message))).toMatch(shown);
});

test('a late report moves nobody, and a line that got slower is followed within 20 reports', () => {
  // Feeds the differences through `followClock` in order, starting with no clock, and keeps the
  // last offset.
  const after = (...differences: readonly number[]) =>
    differences.reduce<SenderClock | undefined>(followClock, undefined)?.offset;
  // 100 starts the clock, 90 is quicker and is taken at once, and 400 only adds the drift of 0.5:
  // 90.5.
  expect(after(100, 90, 400)).toBe(90.5);
  // After 19 slow reports the 100 is still among the recent 20, so the offset has only drifted to
  // 109.5. The twentieth pushes it out, and the smallest recent value, 320, takes over.
  expect(after(100, ...Array(19).fill(320))).toBeLessThan(110);
  expect(after(100, ...Array(20).fill(320))).toBe(320);
});
