/*
 * Checks that a `Failure` gets the same treatment as a plain error: known technical texts are
 * replaced or silenced, readable ones stay, and an empty one gets the general message.
 */
import { expect, test } from 'vitest';
import { Failure } from '#core/requests/failure.ts';
import { roomErrorMessage } from './roomErrorMessage.ts';

test.each([
  ['Method does not exist.', /^The running server is out of date\./],
  ['Slow down: please wait before using that room action', /^$/],
  ['The queue is full.', /^The queue is full\.$/],
  ['', /^That did not work\. Please try again\.$/],
])('returns the message to show for the error "%s"', (words, shown) => {
  expect(roomErrorMessage(new Failure('refused', words))).toMatch(shown);
});
