import { combineStops } from '../listeners.ts';
import { canEndSilently, consumeSaved, saveForNextPage } from '../storage/storage.ts';
import { useAuth } from './auth.ts';

/**
 * Saves the text from `getText` for the next page of this window, even if the browser ends this page without an event.
 * Deletes it if the user signs out on purpose. Read the text of the previous page before calling this.
 */
export function saveOnPageEnd(key: string, getText: () => string) {
  const save = () => {
    const { user, error } = useAuth.getState();
    // An error means that the user was signed out against their will, and will return.
    if (user || error) saveForNextPage(key, getText());
    // The user may have signed out in another window while this one was hidden.
    else consumeSaved(key);
  };
  // Deletes the saved text when the user returns to the page, because the text may be sent or stored there.
  const update = () => (canEndSilently() ? save() : consumeSaved(key));
  update();
  window.addEventListener('pagehide', save);
  document.addEventListener('visibilitychange', update);
  return {
    /** Call this after each change. */
    onChange: () => canEndSilently() && save(),
    end: combineStops([
      save,
      () => window.removeEventListener('pagehide', save),
      () => document.removeEventListener('visibilitychange', update),
    ]),
  };
}
