import { startTimeout, withTimeout } from '../async.ts';
import { updateServerTime } from '../time/serverTime.ts';

/** Time limits for everything except uploads, including the response's body. Only reading can take longer. */
const MAX_CHANGE_MS = 15_000;
const MAX_READ_MS = 30_000;

/** After this long without a response, a request that can be sent twice is repeated. */
const REPEAT_AFTER_MS = 3_000;

/**
 * Sends a request and waits for the whole response, up to a time limit. Rejects like `fetch` if there is none. Pass true for
 * `mayRepeat` if the request can be sent twice.
 */
export async function fetchAnswer(url: string, options: RequestInit, mayRepeat = false) {
  const sentAt = Date.now();
  const requests = new AbortController();
  const cancelTimeout = startTimeout(mayRepeat ? MAX_READ_MS : MAX_CHANGE_MS, () => requests.abort());
  const request: RequestInit = { ...options, cache: 'no-store', signal: requests.signal };
  try {
    const response = await (mayRepeat ? fetchTwiceIfSlow(url, request) : fetch(url, request));
    updateServerTime(response, sentAt);
    const { status, ok, statusText } = response;
    return { status, ok, statusText, body: await response.text() };
  } finally {
    cancelTimeout();
    // If the request was sent twice, one of them is still running.
    requests.abort();
  }
}

/**
 * Browsers keep using a connection that has silently died, for example while the device slept. They have other connections
 * for requests without cookies, which this server doesn't need. The first request continues, because the server may only
 * be slow.
 */
function fetchTwiceIfSlow(url: string, request: RequestInit): Promise<Response> {
  const first = fetch(url, request);
  const slow = new Error('No response yet.');
  return withTimeout(REPEAT_AFTER_MS, first, slow).catch(failure => {
    if (failure !== slow) throw failure;
    return Promise.any([first, fetch(url, { ...request, credentials: 'omit' })]);
  });
}
