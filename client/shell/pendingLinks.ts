import { useEffect } from 'react';
import { parseWatchLink } from '#core/navigation/watchLinks.ts';
import { useWatchTarget } from '#core/navigation/watchTarget.ts';
import { WEB_APP_ORIGIN } from '#core/platform/origins.ts';
import { consumeSaved, nextPageStorage } from '#core/storage/storage.ts';

type Link = {
  /** Where it waits until the user is in. */
  readonly key: string;
  follow(value: string): unknown;
};

/** What a shared link may bring into the page's address, by the name it has there. */
const LINKS: Readonly<Record<string, Link>> = {
  room: {
    key: 'quorvel:pendingRoomLink',
    follow: async token => (await import('./followRoomLink.ts')).followRoomLink(token),
  },
  watch: {
    key: 'quorvel:pendingWatchLink',
    follow(path) {
      const target = parseWatchLink(`${WEB_APP_ORIGIN}/?watch=${encodeURIComponent(path)}`);
      if (target) useWatchTarget.getState().open(target);
    },
  },
  event: {
    key: 'quorvel:pendingEventLink',
    follow: async eventId => (await import('#core/navigation/eventLinks.ts')).showEvent(eventId),
  },
};

/** Takes a shared link out of the address, where it would be shared and reloaded, and keeps it for after sign-in. */
export function capturePendingLinks(): void {
  const query = new URLSearchParams(location.search);
  for (const [name, { key }] of Object.entries(LINKS)) {
    const value = query.get(name);
    if (!value) continue;
    try {
      nextPageStorage().setItem(key, value);
      history.replaceState(history.state, '', location.pathname + location.hash);
    } catch {
      // A link that cannot be kept is as good as none.
    }
  }
}

/** Follows the shared link with which the page was opened, as soon as the user is in. */
export function usePendingLinks(enabled: boolean): void {
  useEffect(() => {
    if (!enabled) return;
    for (const { key, follow } of Object.values(LINKS)) {
      // Taken before it is followed: a link that failed is not tried again.
      const value = consumeSaved(key);
      if (value) void follow(value);
    }
  }, [enabled]);
}
