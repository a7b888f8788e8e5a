/** Said of a failure without words, where nobody has better ones. */
export const WENT_WRONG = 'Something went wrong. Please try again.';

export const UNREACHABLE = 'Cannot reach the Quorvel server.';

/**
 * What has become of what the server was asked: it has said no, so nothing was done; it never heard of it; or nobody knows,
 * and it may have worked all the same.
 */
export type Fate = 'refused' | 'unsent' | 'unknown';

/** Something asked of the server that failed. Made where its answers arrive: in `restAnswer` and in `openHub`. */
export class Failure extends Error {
  override readonly name = 'Failure';

  /** `words` are for the person; empty where the server has none. `status` is that of HTTP, 0 without one. */
  constructor(
    readonly fate: Fate,
    words: string,
    readonly status = 0,
    cause?: unknown,
  ) {
    super(words, { cause });
  }
}

/**
 * An error with other words for a failure names that as its cause. For any other error, nobody knows what was done before
 * it.
 */
export function fateOf(failure: unknown): Fate {
  if (failure instanceof Failure) return failure.fate;
  return failure instanceof Error && failure.cause ? fateOf(failure.cause) : 'unknown';
}

export const isRefused = (failure: unknown): boolean => fateOf(failure) === 'refused';

/**
 * The words for a failure: the server's, or those that this program throws as a plain `Error`. What browsers and libraries
 * say in errors of their own kinds is nothing to show.
 */
export const failureText = (failure: unknown, otherwise = WENT_WRONG): string =>
  (failure instanceof Failure || Object(failure).constructor === Error) && (failure as Error).message
    ? (failure as Error).message
    : otherwise;

/** The same where a screen has its own words for a refusal. Of what may have worked, they would say the opposite. */
export const refusalText = (failure: unknown, refused: string): string =>
  isRefused(failure) ? refused : failureText(failure, refused);
