import { failureText } from '#core/requests/failure.ts';

/** What the room's server says to programs, in words for people. */
const SAID: Partial<Record<string, string>> = {
  'Method does not exist.':
    'The running server is out of date. Rebuild and restart the Quorvel API, then reopen the room.',
  'Please wait before using that room action.': '',
};

/** What to tell people when the room's server refused or failed. Empty when there is nothing to tell. */
export function roomErrorMessage(failure: unknown): string {
  const text = failureText(failure, 'That did not work. Please try again.');
  return SAID[text] ?? text;
}
