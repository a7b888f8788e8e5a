/*
 * Checks which words the user sees for a failure: one fixed sentence if the server is out of
 * reach, a hub's refusal without its library's prefix, and the caller's text for an empty or
 * general message.
 */
import { expect, test } from 'vitest';
import { errorText } from './errorText.ts';

test.each([
  ['Failed to fetch', 'Cannot reach the Quorvel server.'],
  ["Cannot send data if the connection is not in the 'Connected' State.", 'Cannot reach the Quorvel server.'],
  ["An unexpected error occurred invoking 'Join' on the server. HubException: Full.", 'Full.'],
  ['You are not a friend.', 'You are not a friend.'],
  ['', 'Could not join.'],
  ['Something went wrong. Please try again.', 'Could not join.'],
])('what fails with "%s" says "%s"', (message, text) => {
  expect(errorText(new Error(message), 'Could not join.')).toBe(text);
});
