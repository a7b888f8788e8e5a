import { sessionEndpoints } from '#contract/people/session.ts';
import { withTimeout } from '../async.ts';
import { API_BASE } from '../platform/origins.ts';
import { fetchAnswer } from './fetchAnswer.ts';
import { readRestAnswer } from './restAnswer.ts';

const TIMEOUT_MS = 6_000;

/** True if the server itself can be reached now, and not only a captive portal. */
export async function isServerReachable(): Promise<boolean> {
  try {
    const answer = fetchAnswer(API_BASE + sessionEndpoints.googleConfig.path, {});
    readRestAnswer(await withTimeout(TIMEOUT_MS, answer));
    return true;
  } catch {
    return false;
  }
}
