import { debounce } from '#core/async.ts';
import { subscribeHubEvents } from '#core/hub/subscribeHubEvents.ts';
import { combineStops } from '#core/listeners.ts';
import { subscribeWindowEvent } from '#core/page/windowEvents.ts';

/**
 * Debounce time. A change made here is reported twice, by this page and by the server, but should cause only one reload.
 */
const COMBINE_MS = 80;

/**
 * Calls back when the watch library may have changed: here, in another window, by a friend, or while the page was asleep.
 * Returns a function that stops it.
 */
export function followWatchChanges(onChange: () => void): () => void {
  const changed = debounce(onChange, COMBINE_MS);
  const handleVisibility = () => {
    if (document.visibilityState === 'visible') changed();
  };
  const unmount = new AbortController();
  const { signal } = unmount;
  window.addEventListener('focus', changed, { signal });
  window.addEventListener('pageshow', changed, { signal });
  document.addEventListener('visibilitychange', handleVisibility, { signal });
  return combineStops([
    subscribeHubEvents({ WatchChanged: changed }),
    subscribeWindowEvent('watch-library-changed', changed),
    () => unmount.abort(),
    changed.cancel,
  ]);
}
