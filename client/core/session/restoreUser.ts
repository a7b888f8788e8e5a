import type { User } from '#contract/people/session.ts';
import { wait, within } from '../async.ts';
import { api } from '../requests/api.ts';

/**
 * The user of the stored session, or null. A server that cannot be reached gets four attempts. It always ends, since
 * nothing is on screen until it has.
 */
export async function restoreUser(): Promise<User | null> {
  for (let attempt = 0; attempt < 4; attempt += 1) {
    const outcome = await within(20_000, continueSession()).catch(() => 'later' as const);
    if (outcome === 'none') return null;
    if (outcome === 'continued') return within(20_000, api.me()).catch(() => null);
    await wait(1_500);
  }
  return null;
}

async function continueSession(): Promise<'continued' | 'none' | 'later'> {
  if (await api.tryRefresh()) return 'continued';
  // A refused token has been deleted by now.
  return (await api.hasSession()) ? 'later' : 'none';
}
