import { HubConnectionState } from '@microsoft/signalr';
import { expect, test } from 'vitest';
import { typedFailures } from '../hub/openHub.ts';
import { Failure, failureText, fateOf } from './failure.ts';
import { restAnswer } from './restAnswer.ts';

const caught = async (ask: () => unknown): Promise<unknown> => {
  try {
    return await ask();
  } catch (failure) {
    return failure;
  }
};
const REACH = 'Cannot reach the Quorvel server.';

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
])('a REST answer with %i %s is %s and says "%s"', async (status, body, fate, text) => {
  const failure = await caught(() => restAnswer({ status, body }));
  expect([fateOf(failure), failureText(failure, 'Otherwise.')]).toEqual([fate, text]);
});

test.each([
  ["An unexpected error occurred invoking 'Join' on the server. HubException: Full.", 'refused', 'Full.'],
  ["An unexpected error occurred invoking 'Join' on the server.", 'unknown', 'Otherwise.'],
  ['Invocation canceled due to the underlying connection being closed.', 'unknown', REACH],
  ["Cannot send data if the connection is not in the 'Connected' State.", 'unsent', REACH],
])('a hub that fails with "%s" is %s and says "%s"', async (message, fate, text) => {
  const state = fate === 'unsent' ? HubConnectionState.Reconnecting : HubConnectionState.Connected;
  const hub = typedFailures({
    state,
    start: async () => undefined,
    invoke: (_name: string) => Promise.reject(new Error(message)),
  });
  const failure = await caught(() => hub.invoke('Join'));
  expect([fateOf(failure), failureText(failure, 'Otherwise.')]).toEqual([fate, text]);
});

test.each([
  ['own words', new Error('The server is gone.'), 'unknown', 'The server is gone.'],
  ["a browser's words", new TypeError("Unexpected token '<'"), 'unknown', 'Otherwise.'],
  ['nothing', undefined, 'unknown', 'Otherwise.'],
  [
    'other words for a no',
    new Error('A: Full.', { cause: new Failure('refused', 'Full.') }),
    'refused',
    'A: Full.',
  ],
])('%s', (_what, failure, fate, text) => {
  expect([fateOf(failure), failureText(failure, 'Otherwise.')]).toEqual([fate, text]);
});
