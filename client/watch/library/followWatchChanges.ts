import { debounce } from '#core/async.ts';
import { hearHub } from '#core/hub/hearHub.ts';
import { together } from '#core/listeners.ts';
import { hear } from '#core/windowEvents.ts';

/** A change made here is told twice, by this page and by the server. */
const SOON_MS = 80;

/**
 * Calls back once the watch library may be another one: changed here, in another window or by a friend, or while the page
 * slept. Gives the function that ends it.
 */
export function followWatchChanges(onChange: () => void): () => void {
  const changed = debounce(onChange, SOON_MS);
  const look = () => {
    if (document.visibilityState === 'visible') changed();
  };
  const unmount = new AbortController();
  const { signal } = unmount;
  window.addEventListener('focus', changed, { signal });
  window.addEventListener('pageshow', changed, { signal });
  document.addEventListener('visibilitychange', look, { signal });
  return together([
    hearHub({ WatchChanged: changed }),
    hear('watch-library-changed', changed),
    () => unmount.abort(),
    changed.cancel,
  ]);
}
