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
      return userOfSession();
    }
    await wait(1_500);
  }
  return null;
}

/** Returns null if there is no session, and undefined if the server can't be reached. */
const tryOnce = singleFlight(async (): Promise<User | null | undefined> => {
  const outcome = await continueSession();
  if (outcome === 'none') return null;
  return (outcome === 'continued' && (await userOfSession())) || undefined;
});

/** Pause before the first automatic try. */
const FIRST_PAUSE_MS = 3_000;

/**
 * Keeps trying behind the sign-in card. Stops when someone types there, because they may be someone else, or when
 * `stop` is called. Without a stored session, waits until another window has one. Calls `setIsWaiting` with
 * whether it waits for the server.
 */
export function restoreUserLater(tell: (isWaiting: boolean) => void) {
  const tries = createBackoff(FIRST_PAUSE_MS);
  let isLeft = false;
  let checkAgain: () => void = () => undefined;
  const leave = () => {
    isLeft = true;
    checkAgain();
  };
  const hearWindows = () => checkAgain();

  async function restore(): Promise<User | null> {
    // Text that the browser fills in does not count as typing.
    document.addEventListener('beforeinput', leave, true);
    addEventListener('storage', hearWindows);
    while (!isLeft) {
      const hurried = new Promise<void>(resolve => {
        checkAgain = resolve;
      });
      const user = await tryOnce();
      if (isLeft) break;
      if (user) return user;
      tell(user === undefined);
      await (user === null ? hurried : Promise.race([hurried, tries.pause()]));
    }
    return null;
  }
  return {
    user: restore().finally(() => {
      tell(false);
      tries.stop();
      removeEventListener('storage', hearWindows);
      document.removeEventListener('beforeinput', leave, true);
    }),
    leave,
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
    // By now, a refused token has been deleted.
    return (await api.hasSession()) ? 'later' : 'none';
  } catch {
    return 'later';
  }
}

async function userOfSession(): Promise<User | null> {
  const holder = getSignedInUserId();
  const user = await withTimeout(20_000, api.me()).catch(() => null);
  if (!user) return null;
  if (![holder, user.id].includes(getSignedInUserId())) {
    // Another window has signed out this user in the meantime, and maybe signed in someone else. The
    // page belongs to them now.
    reloadApp();
    return null;
  }
  setPageUser(user.id);
  return user;
}
