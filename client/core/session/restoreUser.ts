import type { User } from '#contract/people/session.ts';
import { singleFlight, wait, withTimeout } from '../async.ts';
import { createBackoff } from '../backoff.ts';
import { reloadApp } from '../platform/reloadApp.ts';
import { api } from '../requests/api.ts';
import { getSignedInUserId, setPageUser } from '../requests/session/signedInUser.ts';
import { prefetchAnswers } from '../requests/session/startAnswers.ts';

/**
 * Returns the user of the stored session, or null. Tries four times if the server can't be reached. Always finishes,
 * because nothing is on screen until then.
 */
export async function restoreUser(): Promise<User | null> {
  for (let attempt = 0; attempt < 4; attempt += 1) {
    const outcome = await continueSession();
    if (outcome === 'none') return null;
    if (outcome === 'continued') {
      prefetchAnswers();
      return loadUser();
    }
    await wait(1_500);
  }
  return null;
}

/** Returns null if there is no session, and undefined if the server can't be reached. */
const tryOnce = singleFlight(async (): Promise<User | null | undefined> => {
  const outcome = await continueSession();
  if (outcome === 'none') return null;
  return (outcome === 'continued' && (await loadUser())) || undefined;
});

const FIRST_PAUSE_MS = 3_000;

/**
 * Keeps trying behind the sign-in card. Stops when someone types there, because they may be someone else, or when
 * `stop` is called. Without a stored session, waits until another window has one. Calls `setIsWaiting` with
 * whether it waits for the server.
 */
export function restoreUserLater(setIsWaiting: (isWaiting: boolean) => void) {
  const tries = createBackoff(FIRST_PAUSE_MS);
  let isStopped = false;
  let checkAgain: () => void = () => undefined;
  const stop = () => {
    isStopped = true;
    checkAgain();
  };
  const onStorage = () => checkAgain();

  async function restore(): Promise<User | null> {
    // Autofill doesn't count as typing.
    document.addEventListener('beforeinput', stop, true);
    addEventListener('storage', onStorage);
    while (!isStopped) {
      const checkRequested = new Promise<void>(resolve => {
        checkAgain = resolve;
      });
      const user = await tryOnce();
      if (isStopped) break;
      if (user) return user;
      setIsWaiting(user === undefined);
      await (user === null ? checkRequested : Promise.race([checkRequested, tries.pause()]));
    }
    return null;
  }
  return {
    user: restore().finally(() => {
      setIsWaiting(false);
      tries.stop();
      removeEventListener('storage', onStorage);
      document.removeEventListener('beforeinput', stop, true);
    }),
    stop,
    async tryAgain(): Promise<void> {
      const tried = tryOnce();
      checkAgain();
      await tried;
    },
  };
}

async function continueSession(): Promise<'continued' | 'none' | 'later'> {
  try {
    if (await withTimeout(20_000, api.connectionToken())) return 'continued';
    // A token that the server has refused is already deleted.
    return (await api.hasSession()) ? 'later' : 'none';
  } catch {
    return 'later';
  }
}

async function loadUser(): Promise<User | null> {
  const storedUserId = getSignedInUserId();
  const user = await withTimeout(20_000, api.me()).catch(() => null);
  if (!user) return null;
  if (![storedUserId, user.id].includes(getSignedInUserId())) {
    // In the meantime, another window has signed out this user, and maybe signed in someone else. So
    // the page has to start again.
    reloadApp();
    return null;
  }
  setPageUser(user.id);
  return user;
}
