/** Said of a failure without words, where nobody has better ones. */
export const WENT_WRONG = 'Something went wrong. Please try again.';

/** A REST call or an upload that failed. The message is the text to show. */
export class ApiError extends Error {
  /** The HTTP status; 0 when an upload did not reach the server. */
  readonly status: number;

  constructor(status: number, message: string) {
    super(message);
    this.name = 'ApiError';
    this.status = status;
  }
}

/** What stands between may answer in the server's place when it has heard nothing from it. */
const ANSWERED_BY_OTHERS = [0, 502, 504];

/** Whether a failure is the server's own answer, so that nothing was done. Otherwise it may have worked all the same. */
export function wasAnswered(failure: unknown): boolean {
  if (failure instanceof ApiError) return !ANSWERED_BY_OTHERS.includes(failure.status);
  return failure instanceof Error && failure.message.includes('HubException: ');
}

/** The server has understood the request and will not do it. Anything else may succeed the next time. */
export const isRefused = (error: unknown): boolean =>
  error instanceof ApiError && error.status >= 400 && error.status < 500;

/**
 * The server's own words when its body has them. Else the status text, which HTTP/2 leaves empty, unless it speaks of the
 * server's insides: nobody is helped by "Internal Server Error".
 */
export function refusal(status: number, statusText: string, body: string): ApiError {
  return new ApiError(status, errorField(body) || (status < 500 && statusText) || WENT_WRONG);
}

function errorField(body: string): string | null {
  try {
    const { error } = JSON.parse(body);
    return typeof error === 'string' ? error : null;
  } catch {
    return null;
  }
}
