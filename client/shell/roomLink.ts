import { useEffect } from 'react';
import { takeLeft } from '#core/storage.ts';

const PENDING_KEY = 'quorvel:pendingRoomLink';

/** Takes a room link's token out of the address, where it would be shared and reloaded, and keeps it for after sign-in. */
export function capturePendingRoomLink(): void {
  try {
    const token = new URLSearchParams(location.search).get('room');
    if (!token) return;
    sessionStorage.setItem(PENDING_KEY, token);
    history.replaceState(history.state, '', location.pathname + location.hash);
  } catch {
    // A link that cannot be kept is as good as none.
  }
}

/** Follows the room link with which the page was opened, as soon as the user is in. */
export function usePendingRoomLink(enabled: boolean): void {
  useEffect(() => {
    // Taken before it is followed: a link that failed is not tried again.
    const token = enabled ? takeLeft(PENDING_KEY) : null;
    if (token) void import('./followRoomLink.ts').then(({ followRoomLink }) => followRoomLink(token));
  }, [enabled]);
}
