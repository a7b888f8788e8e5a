import { combineStops } from '#core/listeners.ts';
import type { RoomTelevision } from '../../session/loungeSession.ts';

const SYNC_EVERY_MS = 15_000;

/**
 * Regularly requests the position of the video, because a page in the background may have missed changes. Returns a
 * function that stops the requests.
 */
export function syncTv({ syncVideo }: Pick<RoomTelevision, 'syncVideo'>): () => void {
  const sync = () => {
    if (document.visibilityState === 'visible') void syncVideo();
  };
  const timer = setInterval(sync, SYNC_EVERY_MS);
  document.addEventListener('visibilitychange', sync);
  return combineStops([
    () => clearInterval(timer),
    () => document.removeEventListener('visibilitychange', sync),
  ]);
}
