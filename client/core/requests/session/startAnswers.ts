import { endpoints } from '#contract/endpoints.ts';
import { readStoredJson, writeStored } from '../../storage/storage.ts';
import { apiRequest } from '../request.ts';

const KEY = 'quorvel:startRequests';

/** What a page asks one after the other before Home, the first screen, is complete. A browser asks six things at once. */
const CHAIN = new Set<unknown>([
  endpoints.me,
  endpoints.servers,
  endpoints.conversations,
  endpoints.friends,
  endpoints.pendingFriends,
  endpoints.highlights,
]);

/** Older answers are not used: changes since then may have been missed. */
const FRESH_MS = 5_000;

/** The first path that this page has asked for at each endpoint of the chain. */
const asked = new Map<unknown, string>();
let ahead = new Map<string, Promise<unknown>>();

/** At a start, once the session is renewed: asks at once for all that the last start needed. */
export function prefetchAnswers(): void {
  const paths = readStoredJson(KEY);
  if (!Array.isArray(paths)) return;
  // Somebody who can write into the storage must not choose where the session's token goes.
  const own = paths.filter((path): path is string => typeof path === 'string' && path.startsWith('/api/'));
  ahead = new Map(own.slice(0, CHAIN.size).map(path => [path, apiRequest(path)]));
  // They may never be used, and then nobody handles their failure.
  for (const answer of ahead.values()) answer.catch(() => undefined);
  setTimeout(() => ahead.clear(), FRESH_MS);
}

/**
 * Makes a reading request, or gives its answer when that is on its way. Each is used once: a second request is about newer
 * data.
 */
export async function readOrTake(endpoint: unknown, path: string, options: RequestInit): Promise<unknown> {
  if (!CHAIN.has(endpoint)) return apiRequest(path, options);
  if (!asked.has(endpoint)) {
    asked.set(endpoint, path);
    writeStored(KEY, JSON.stringify([...asked.values()]));
  }
  const answer = ahead.get(path);
  ahead.delete(path);
  return answer ? answer.catch(() => apiRequest(path, options)) : apiRequest(path, options);
}
