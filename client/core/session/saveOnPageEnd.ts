import { combineStops } from '../listeners.ts';
import { canEndSilently, consumeSaved, saveForNextPage } from '../storage/storage.ts';
import { useAuth } from './auth.ts';

/**
 * Leaves what `write` gives for this window's next page, also where the page ends without a word, and deletes it when its user
 * signs out by themselves. What an earlier page has left is to be taken before.
 */
export function saveOnPageEnd(key: string, write: () => string) {
  const leave = () => {
    const { user, error } = useAuth.getState();
    // An error means that the user was signed out against their will, and will come back.
    if (user || error) saveForNextPage(key, write());
    // Maybe in another window, while this one was hidden.
    else consumeSaved(key);
  };
  // Deleted again while the page is in use: what is stored may have been sent or saved since.
  const look = () => (canEndSilently() ? leave() : consumeSaved(key));
  look();
  window.addEventListener('pagehide', leave);
  document.addEventListener('visibilitychange', look);
  return {
    /** To be called after each change. */
    onChange: () => canEndSilently() && leave(),
    end: combineStops([
      leave,
      () => window.removeEventListener('pagehide', leave),
      () => document.removeEventListener('visibilitychange', look),
    ]),
  };
}
