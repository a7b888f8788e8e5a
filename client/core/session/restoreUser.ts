import type { User } from '#contract/people/session.ts';
import { singleFlight, wait, withTimeout } from '../async.ts';
import { createBackoff } from '../backoff.ts';
import { reloadApp } from '../platform/reloadApp.ts';
import { api } from '../requests/api.ts';
import { getSignedInUserId, setPageUser } from '../requests/session/signedInUser.ts';
import { prefetchAnswers } from '../requests/session/startAnswers.ts';

/**
 * The user of the stored session, or null. A server that cannot be reached gets four attempts. It always ends, since
 * nothing is on screen until it has.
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

/** Gives null where there is no session, and nothing as long as the server cannot be reached. */
const tryOnce = singleFlight(async (): Promise<User | null | undefined> => {
  const outcome = await continueSession();
  if (outcome === 'none') return null;
  return (outcome === 'continued' && (await userOfSession())) || undefined;
});

/** Before the first of the tries that follow by themselves. */
const FIRST_PAUSE_MS = 3_000;

/**
 * Goes on trying behind the sign-in card, until somebody types there or `unmount` is called: they may be somebody else. While
 * there is no session, it waits for one that another window opens. `send` is called with whether it waits for the server.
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
    // Text that the browser fills in by itself does not count as typing.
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
    // A refused token has been deleted by now.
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
    // Another window has signed them out meanwhile, and maybe somebody else in, whose page this is now.
    reloadApp();
    return null;
  }
  setPageUser(user.id);
  return user;
}
