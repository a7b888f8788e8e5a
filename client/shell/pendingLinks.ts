import { useEffect } from 'react';
import { parseWatchLink } from '#core/navigation/watchLinks.ts';
import { useWatchTarget } from '#core/navigation/watchTarget.ts';
import { WEB_APP_ORIGIN } from '#core/platform/origins.ts';
import { consumeSaved, nextPageStorage } from '#core/storage/storage.ts';

type Link = {
  /** Where the link is stored until the user is signed in. */
  readonly key: string;
  follow(value: string): unknown;
};

/** Shared links that can open the page, by the name of their query parameter. */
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

/**
 * Removes a shared link from the address, so that it isn't shared or followed again, and saves it
 * until the user is signed in.
 */
export function capturePendingLinks(): void {
  const query = new URLSearchParams(location.search);
  for (const [name, { key }] of Object.entries(LINKS)) {
    const value = query.get(name);
    if (!value) continue;
    try {
      nextPageStorage().setItem(key, value);
      history.replaceState(history.state, '', location.pathname + location.hash);
    } catch {
      // A link that can't be stored is ignored.
    }
  }
}

/** Follows the shared link that the page was opened with, as soon as the user is signed in. */
export function usePendingLinks(enabled: boolean): void {
  useEffect(() => {
    if (!enabled) return;
    for (const { key, follow } of Object.values(LINKS)) {
      // Deleted before it is followed, so that a failed link isn't tried again.
      const value = consumeSaved(key);
      if (value) void follow(value);
    }
  }, [enabled]);
}
