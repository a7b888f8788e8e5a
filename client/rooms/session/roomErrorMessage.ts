/** What to tell people when the room's server refused or failed. Empty when there is nothing to tell. */
export function roomErrorMessage(error: unknown): string {
  const message = error instanceof Error ? error.message : '';
  if (/method does not exist/i.test(message))
    return 'The running server is out of date. Rebuild and restart the Quorvel API, then reopen the room.';
  if (/please wait before using that room action/i.test(message)) return '';
  const refusal = /HubException:\s*(\S.*)/s.exec(message)?.[1];
  if (refusal) return refusal;
  return message && !/unexpected error|invoking/i.test(message)
    ? message
    : 'That did not work. Please try again.';
}
