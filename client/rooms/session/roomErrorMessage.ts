import { failureText } from '#core/requests/failure.ts';

/** What the room's server says to programs, in whatever spelling, and the words for people. */
const SAID: readonly (readonly [said: RegExp, text: string])[] = [
  [
    /method does not exist/i,
    'The running server is out of date. Rebuild and restart the Quorvel API, then reopen the room.',
  ],
  [/please wait before using that room action/i, ''],
];

/** What to tell people when the room's server refused or failed. Empty when there is nothing to tell. */
export function roomErrorMessage(failure: unknown): string {
  const text = failureText(failure, 'That did not work. Please try again.');
  return SAID.find(([said]) => said.test(text))?.[1] ?? text;
}
