/** Why the hub refused something, without the hub's own words in front. */
export function hubErrorText(error: unknown): string {
  if (!(error instanceof Error)) return 'Something went wrong.';
  return error.message.split('HubException: ').at(-1) || 'Something went wrong.';
}

/** The same for what may also fail on the way, of which the raw words tell the user nothing: then the text is `otherwise`. */
export const refusalText = (error: unknown, otherwise: string): string =>
  error instanceof Error && error.message.includes('HubException: ') ? hubErrorText(error) : otherwise;
