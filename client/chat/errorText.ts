/** What to show for a failure: the server's own words where there are any. */
export const errorText = (error: unknown, otherwise: string): string =>
  (error instanceof Error && error.message) || otherwise;
