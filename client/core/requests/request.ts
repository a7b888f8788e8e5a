import { API_BASE } from '../origins.ts';
import { refusal } from './apiError.ts';
import { renewToken } from './refresh.ts';
import { getAccessToken } from './tokens.ts';

/** Calls the server in the session's name, repairing an expired token once. Gives the answer's JSON; nothing for a 204. */
export async function apiRequest(path: string, options: RequestInit = {}, retry = true): Promise<unknown> {
  const headers = new Headers(options.headers);
  const token = getAccessToken();
  if (token !== null) headers.set('Authorization', `Bearer ${token}`);
  const response = await fetch(API_BASE + path, { ...options, headers });

  if (response.status === 401 && retry && (await renewToken(token))) return apiRequest(path, options, false);
  if (!response.ok) throw refusal(response.status, response.statusText, await response.text());
  return response.status === 204 ? undefined : response.json();
}
