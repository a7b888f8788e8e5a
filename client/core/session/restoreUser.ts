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
 * Keeps trying behind the sign-in card while the server can't be reached. Stops when someone types there, because they may
 * be someone else. Calls `onEnd` with the user, or with null if the session can't continue. Returns a function that stops it.
 */
export function restoreUserLater(onEnd: (user: User | null) => void): () => void {
  const pauses = createBackoff(FIRST_PAUSE_MS);
  let isOver = false;
  const end = (user: User | null) => {
    if (isOver) return;
    isOver = true;
    pauses.stop();
    document.removeEventListener('beforeinput', stop, true);
    onEnd(user);
  };
  const stop = () => end(null);
  // Autofill doesn't count as typing.
  document.addEventListener('beforeinput', stop, true);

  async function restore(): Promise<void> {
    while (!isOver) {
      await pauses.pause();
      const outcome = await continueSession();
      if (outcome === 'none') stop();
      const user = outcome === 'continued' && (await loadUser());
      if (user) end(user);
    }
  }
  void restore();
  return stop;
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
