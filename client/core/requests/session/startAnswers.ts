import { endpoints } from '#contract/endpoints.ts';
import { readStoredJson, writeStored } from '../../storage/storage.ts';
import { apiRequest } from '../request.ts';

const KEY = 'quorvel:startRequests';

/**
 * Endpoints that a page needs one after the other until Home, the first screen, is complete. There are six, because
 * browsers send at most six requests at once.
 */
const START_ENDPOINTS = new Set<unknown>([
  endpoints.me,
  endpoints.servers,
  endpoints.conversations,
  endpoints.friends,
  endpoints.pendingFriends,
  endpoints.highlights,
]);

/** Older responses aren't used, because changes since then may have been missed. */
const FRESH_MS = 5_000;

/** The first path that this page has requested from each of these endpoints. */
const requestedPaths = new Map<unknown, string>();
let prefetched = new Map<string, Promise<unknown>>();

/** Call this on startup when the session is renewed. Prefetches everything that the last start needed, all together. */
export function prefetchAnswers(): void {
  const paths = readStoredJson(KEY);
  if (!Array.isArray(paths)) return;
  // Someone who can write to the storage must not choose where the session's token is sent.
  const own = paths.filter((path): path is string => typeof path === 'string' && path.startsWith('/api/'));
  prefetched = new Map(own.slice(0, START_ENDPOINTS.size).map(path => [path, apiRequest(path)]));
  // Some responses may never be used, and then nobody handles their failure.
  for (const answer of prefetched.values()) answer.catch(() => undefined);
  setTimeout(() => prefetched.clear(), FRESH_MS);
}

/**
 * Sends a GET request, or returns its prefetched response. Each prefetched response is used only once, because a second
 * request is for newer data.
 */
export async function readOrUsePrefetched(
  endpoint: unknown,
  path: string,
  options: RequestInit,
): Promise<unknown> {
  if (!START_ENDPOINTS.has(endpoint)) return apiRequest(path, options);
  if (!requestedPaths.has(endpoint)) {
    requestedPaths.set(endpoint, path);
    writeStored(KEY, JSON.stringify([...requestedPaths.values()]));
  }
  const answer = prefetched.get(path);
  prefetched.delete(path);
  return answer ? answer.catch(() => apiRequest(path, options)) : apiRequest(path, options);
}
