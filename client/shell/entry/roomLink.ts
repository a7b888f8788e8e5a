import { useEffect } from 'react';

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

/** The kept token, once: a link that failed is not tried again. */
function takePendingRoomLink(): string | null {
  try {
    const token = sessionStorage.getItem(PENDING_KEY);
    sessionStorage.removeItem(PENDING_KEY);
    return token;
  } catch {
    return null;
  }
}

/** Follows the room link with which the page was opened, as soon as the user is in. */
export function usePendingRoomLink(enabled: boolean): void {
  useEffect(() => {
    const token = enabled ? takePendingRoomLink() : null;
    if (token) void import('./followRoomLink.ts').then(({ followRoomLink }) => followRoomLink(token));
  }, [enabled]);
}
