import { expect, test } from 'vitest';
import { roomErrorMessage } from './roomErrorMessage.ts';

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
