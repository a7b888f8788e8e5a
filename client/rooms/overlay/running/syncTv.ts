import { together } from '#core/listeners.ts';
import type { RoomTelevision } from '../../session/loungeSession.ts';

const SYNC_EVERY_MS = 15_000;

/** Asks now and then where the video is: a page that slept has missed it. Gives the function that ends it. */
export function syncTv({ syncVideo }: Pick<RoomTelevision, 'syncVideo'>): () => void {
  const sync = () => {
    if (document.visibilityState === 'visible') void syncVideo();
  };
  const timer = setInterval(sync, SYNC_EVERY_MS);
  document.addEventListener('visibilitychange', sync);
  return together([() => clearInterval(timer), () => document.removeEventListener('visibilitychange', sync)]);
}
