import type { User } from '#contract/people/session.ts';
import { wait, withTimeout } from '../async.ts';
import { createBackoff } from '../backoff.ts';
import { reloadApp } from '../platform/reloadApp.ts';
import { api } from '../requests/api.ts';
import { getSignedInUserId, setPageUser } from '../requests/session/signedInUser.ts';

/**
 * Returns the user of the stored session, or null. Tries four times if the server can't be reached. Always finishes,
 * because nothing is on screen until then.
 */
export async function restoreUser(): Promise<User | null> {
  for (let attempt = 0; attempt < 4; attempt += 1) {
    const outcome = await continueSession();
    if (outcome === 'none') return null;
    if (outcome === 'continued') return loadUser();
    await wait(1_500);
  }
  return null;
}

const FIRST_PAUSE_MS = 3_000;

/**
 * Keeps trying behind the sign-in card, because the server may come back, or the user may sign in in another window. Stops
 * when someone types, because they may be someone else. Calls `setIsWaiting` with whether a stored session waits for the
 * server. Returns a function that stops it.
 */
export function restoreUserLater(
  setIsWaiting: (isWaiting: boolean) => void,
  signIn: (user: User) => void,
): () => void {
  const pauses = createBackoff(FIRST_PAUSE_MS);
  let isStopped = false;
  const stop = () => {
    isStopped = true;
    pauses.stop();
    document.removeEventListener('beforeinput', stop, true);
    setIsWaiting(false);
  };
  // Autofill doesn't count as typing.
  document.addEventListener('beforeinput', stop, true);

  async function restore(): Promise<void> {
    while (!isStopped) {
      await pauses.pause();
      const outcome = await continueSession();
      const user = outcome === 'continued' && (await loadUser());
      if (isStopped) return;
      setIsWaiting(outcome !== 'none');
      if (!user) continue;
      stop();
      signIn(user);
    }
  }
  void restore();
  return stop;
}

async function continueSession(): Promise<'continued' | 'none' | 'later'> {
  try {
    if (await api.connectionToken()) return 'continued';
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
