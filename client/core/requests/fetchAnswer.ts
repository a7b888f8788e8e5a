import { startTimeout } from '../async.ts';
import { updateServerTime } from '../time/serverTime.ts';

/** For everything except uploads. Includes the response's body. */
const TIMEOUT_MS = 15_000;

/** Sends a request and waits for the whole response, up to a time limit. Rejects like `fetch` if there is none. */
export async function fetchAnswer(url: string, options: RequestInit) {
  const sentAt = Date.now();
  const request = new AbortController();
  const cancelTimeout = startTimeout(TIMEOUT_MS, () => request.abort());
  try {
    const response = await fetch(url, { ...options, cache: 'no-store', signal: request.signal });
    updateServerTime(response, sentAt);
    const { status, ok, statusText } = response;
    return { status, ok, statusText, body: await response.text() };
  } finally {
    cancelTimeout();
  }
}
