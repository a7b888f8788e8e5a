/*
 * Checks that failures of REST calls and of hub calls end up with the same three kinds, and with a
 * text that can be shown. The kind decides whether a request may have worked, so the tables pair
 * each status or connection state with the kind and the text that must result. 'Otherwise.' stands
 * for the view's own text, and appears where a failure brings no usable one.
 */
import { expect, test, vi } from 'vitest';
import { typedFailures } from '../hub/connection.ts';
import { Failure, getFailureKind, getFailureText } from './failure.ts';
import { readRestAnswer } from './restAnswer.ts';

/**
 * Returns the error instead of throwing it. The `await` inside `try` catches both a direct throw,
 * as from `readRestAnswer`, and a rejected promise.
 */
const caught = async (ask: () => unknown): Promise<unknown> => {
  try {
    return await ask();
  } catch (failure) {
    return failure;
  }
};
const REACH = 'Cannot reach the Quorvel server.';
const HUB_ERROR = "An unexpected error occurred invoking 'Join' on the server.";

// Most 4xx statuses are refusals, but 408 and 429 count as 'unsent'. A 500 may come after the work
// was done, so it is 'unknown'. HTML with status 200 isn't an answer from the server, so it gets
// the same text as 502 and 504.
test.each([
  [400, '{"error":"That name is taken."}', 'refused', 'That name is taken.'],
  [403, '', 'refused', 'Otherwise.'],
  [413, '<html>Too large</html>', 'refused', 'Otherwise.'],
  [408, '', 'unsent', 'Otherwise.'],
  [429, '{"error":"Slow down."}', 'unsent', 'Slow down.'],
  [500, '{}', 'unknown', 'Otherwise.'],
  [502, '<html>', 'unknown', REACH],
  [504, '', 'unknown', REACH],
  [200, '<!DOCTYPE html>', 'unknown', REACH],
])(
  'a REST response with status %i and body %s counts as %s and says "%s"',
  async (status, body, failureKind, text) => {
    const failure = await caught(() => readRestAnswer({ status, body }));
    expect([getFailureKind(failure), getFailureText(failure, 'Otherwise.')]).toEqual([failureKind, text]);
  },
);

// Only an error with `HubException: ` carries the server's own words. Without it, the state before
// the call tells whether the call could have been sent at all.
test.each([
  ['Connected', 'Connected', `${HUB_ERROR} HubException: Full.`, 'refused', 'Full.'],
  ['Connected', 'Connected', HUB_ERROR, 'unknown', 'Otherwise.'],
  ['Connected', 'Reconnecting', 'Server timeout elapsed without receiving a message.', 'unknown', REACH],
  ['Reconnecting', 'Reconnecting', "The connection is not in the 'Connected' State.", 'unsent', REACH],
])(
  'a call on a hub that was %s and is now %s, with the error "%s", counts as %s and says "%s"',
  async (before, after, ...rest) => {
    const [message, failureKind, text] = rest;
    const hub = typedFailures({
      state: before,
      start: async () => undefined,
      async invoke(_name: string) {
        // Changes the state during the call, as when a connection is lost before the response
        // arrives.
        hub.state = after;
        throw new Error(message);
      },
    });
    const failure = await caught(() => hub.invoke('Join'));
    expect([getFailureKind(failure), getFailureText(failure, 'Otherwise.')]).toEqual([failureKind, text]);
  },
);

test.each([200, 204])('an empty response with status %i is a success without content', status => {
  expect(readRestAnswer({ status, body: '' })).toBeUndefined();
});

test('a call on a hub that never responds fails as "unknown" after half a minute', async () => {
  // Must come before the call, so that its timeout is started on the fake clock.
  vi.useFakeTimers();
  const silence = new Promise<never>(() => undefined);
  const hub = typedFailures({
    state: 'Connected',
    start: async () => undefined,
    invoke: (_name: string) => silence,
  });
  // Not awaited yet: the promise can settle only after the clock has been moved on below.
  const failure = caught(() => hub.invoke('Join'));
  await vi.advanceTimersByTimeAsync(30_000);
  expect(getFailureKind(await failure)).toBe('unknown');
  vi.useRealTimers();
});

// The `TypeError` shows that subclasses of `Error` don't have their text shown. In the last row,
// the kind comes from `cause`, but the text from the outer error.
test.each([
  ['an error of our own', new Error('The server is gone.'), 'unknown', 'The server is gone.'],
  ["a browser's error", new TypeError("Unexpected token '<'"), 'unknown', 'Otherwise.'],
  ['no error', undefined, 'unknown', 'Otherwise.'],
  [
    'a refusal with another text',
    new Error('A: Full.', { cause: new Failure('refused', 'Full.') }),
    'refused',
    'A: Full.',
  ],
])('finds the failure kind and the error text of %s', (_what, failure, failureKind, text) => {
  expect([getFailureKind(failure), getFailureText(failure, 'Otherwise.')]).toEqual([failureKind, text]);
});
