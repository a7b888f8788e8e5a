import { getFailureText } from '#core/requests/failure.ts';

/** Technical errors of the room's server, and the messages that users see instead. */
const ERROR_TEXTS: readonly (readonly [pattern: RegExp, text: string])[] = [
  [
    /method does not exist/i,
    'The running server is out of date. Rebuild and restart the Quorvel API, then reopen the room.',
  ],
  [/please wait before using that room action/i, ''],
];

/** Returns the message for a failed request to the room's server. Empty if there is nothing to show. */
export function roomErrorMessage(failure: unknown): string {
  const text = getFailureText(failure, 'That did not work. Please try again.');
  return ERROR_TEXTS.find(([pattern]) => pattern.test(text))?.[1] ?? text;
}
