/** For a failure without a text, where the screen has no better one. */
export const UNKNOWN_ERROR_TEXT = 'Something went wrong. Please try again.';

export const UNREACHABLE_TEXT = 'Cannot reach the Quorvel server.';

/**
 * What became of a request: the server refused it, so nothing was done; it was never sent; or its answer was lost, and it
 * may have worked all the same.
 */
export type FailureKind = 'refused' | 'unsent' | 'unknown';

/** A request or call that has failed, or could not be made. */
export class Failure extends Error {
  override readonly name = 'Failure';

  /** `words` are for the person; empty where the server has none. `status` is that of HTTP, 0 without one. */
  constructor(
    readonly failureKind: FailureKind,
    words: string,
    readonly status = 0,
    cause?: unknown,
  ) {
    super(words, { cause });
  }
}

/** What was to be uploaded was changed on the disk since it was chosen, or is a folder. */
export class UnreadableFile extends Failure {
  constructor() {
    super('refused', 'This file has been moved or changed. Please choose it again.');
  }
}

/**
 * An error with other words for a failure names that as its cause. For any other error, nobody knows what was done before
 * it.
 */
export function getFailureKind(failure: unknown): FailureKind {
  if (failure instanceof Failure) return failure.failureKind;
  return failure instanceof Error && failure.cause ? getFailureKind(failure.cause) : 'unknown';
}

export const isRefused = (failure: unknown): boolean => getFailureKind(failure) === 'refused';

/**
 * The text for a failure: the server's, or that of a plain `Error`, which this program throws. Errors of other kinds come
 * from browsers and libraries, and their texts are not for people.
 */
export const getFailureText = (failure: unknown, otherwise = UNKNOWN_ERROR_TEXT): string =>
  (failure instanceof Failure || Object(failure).constructor === Error) && (failure as Error).message
    ? (failure as Error).message
    : otherwise;

/** The same where a screen has its own text for a refusal. It is not used for a request that may have worked. */
export const getRefusalText = (failure: unknown, refused: string): string =>
  isRefused(failure) ? refused : getFailureText(failure, refused);
