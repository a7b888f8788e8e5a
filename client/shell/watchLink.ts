import { useEffect } from 'react';
import { WEB_APP_ORIGIN } from '#core/origins.ts';
import { parseWatchLink } from '#watch/watchLinks.ts';
import { useWatchTarget } from '#watch/watchTarget.ts';

/** Opens the title or collection whose share link brought the user here, each time somebody is signed in. */
export function useWatchLink(isSignedIn: boolean): void {
  useEffect(() => {
    // The desktop application has another origin than the links, but the same path and query.
    const target = isSignedIn && parseWatchLink(WEB_APP_ORIGIN + location.pathname + location.search);
    if (target) useWatchTarget.getState().open(target);
  }, [isSignedIn]);
}
