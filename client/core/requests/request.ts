import { API_BASE } from '../platform/origins.ts';
import { Failure, UNREACHABLE_TEXT } from './failure.ts';
import { fetchAnswer } from './fetchAnswer.ts';
import { readRestAnswer } from './restAnswer.ts';
import { renewToken } from './session/refresh.ts';
import { getAccessToken } from './session/tokens.ts';

/**
 * Sends a request for the signed-in user, and renews an expired token once. Returns the response's JSON, or undefined if
 * it is empty.
 */
export async function apiRequest(path: string, options: RequestInit = {}, retry = true): Promise<unknown> {
  const headers = new Headers(options.headers);
  const token = getAccessToken();
  if (token !== null) headers.set('Authorization', `Bearer ${token}`);
  const answer = await fetchAnswer(API_BASE + path, { ...options, headers }).catch(cause => {
    throw new Failure('unknown', UNREACHABLE_TEXT, 0, cause);
  });

  if (answer.status === 401 && retry && (await renewToken(token))) return apiRequest(path, options, false);
  return readRestAnswer(answer);
}
