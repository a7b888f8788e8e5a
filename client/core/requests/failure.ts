/** Error text for a failure without its own text, in views that have nothing better to show. */
export const UNKNOWN_ERROR_TEXT = 'Something went wrong. Please try again.';

export const UNREACHABLE_TEXT = 'Cannot reach the Quorvel server.';

/**
 * Why a request failed, and so whether it may have worked. 'refused': the server rejected it. 'unsent': the server never
 * handled it. 'unknown': the response was lost, so the request may have worked.
 */
export type FailureKind = 'refused' | 'unsent' | 'unknown';

export class Failure extends Error {
  override readonly name = 'Failure';

  /** `text` is shown to the user, and empty if the server sent none. `status` is the HTTP status, or 0 without one. */
  constructor(
    readonly failureKind: FailureKind,
    text: string,
    readonly status = 0,
    cause?: unknown,
  ) {
    super(text, { cause });
  }
}

/** The file to upload was changed on the disk after it was chosen, or is a folder. */
export class UnreadableFile extends Failure {
  constructor() {
    super('refused', 'This is a folder, or a file that was moved or changed. Please choose a file again.');
  }
}

/**
 * Returns whether the request may have worked. An error that replaces the text of a failure has that failure as its
 * `cause`. All other errors are 'unknown'.
 */
export function getFailureKind(failure: unknown): FailureKind {
  if (failure instanceof Failure) return failure.failureKind;
  return failure instanceof Error && failure.cause ? getFailureKind(failure.cause) : 'unknown';
}

export const isRefused = (failure: unknown): boolean => getFailureKind(failure) === 'refused';

/**
 * Returns the text to show: the server's, or that of a plain `Error` from our own code. Other errors come from browsers and
 * libraries, and their texts aren't written for users.
 */
export const getFailureText = (failure: unknown, errorText = UNKNOWN_ERROR_TEXT): string =>
  (failure instanceof Failure || Object(failure).constructor === Error) && (failure as Error).message
    ? (failure as Error).message
    : errorText;

/** Like `getFailureText`, for a view with its own text for refusals. */
export const getRefusalText = (failure: unknown, refused: string): string =>
  isRefused(failure) ? refused : getFailureText(failure, refused);
