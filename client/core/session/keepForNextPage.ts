import { together } from '../listeners.ts';
import { leaveForNextPage, mayEndUntold, takeLeft } from '../storage.ts';
import { useAuth } from './auth.ts';

/**
 * Leaves what `write` gives for this window's next page, also where the page ends without a word, and deletes it when its user
 * signs out by themselves. What an earlier page has left is to be taken before.
 */
export function keepForNextPage(key: string, write: () => string) {
  const leave = () => {
    const { user, error } = useAuth.getState();
    // An error means that the user was signed out against their will, and will come back.
    if (user || error) leaveForNextPage(key, write());
    // Maybe in another window, while this one was hidden.
    else takeLeft(key);
  };
  // Deleted again while the page is in use: what is stored may have been sent or saved since.
  const look = () => (mayEndUntold() ? leave() : takeLeft(key));
  look();
  window.addEventListener('pagehide', leave);
  document.addEventListener('visibilitychange', look);
  return {
    /** To be called after each change. */
    onChange: () => mayEndUntold() && leave(),
    end: together([
      leave,
      () => window.removeEventListener('pagehide', leave),
      () => document.removeEventListener('visibilitychange', look),
    ]),
  };
}
