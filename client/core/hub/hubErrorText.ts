/** Why the hub refused something, without the hub's own words in front. */
export function hubErrorText(error: unknown): string {
  if (!(error instanceof Error)) return 'Something went wrong.';
  return error.message.split('HubException: ').at(-1) || 'Something went wrong.';
}
