import { type ComponentType, useEffect, useState } from 'react';
import { ignoreFailure } from '#core/async.ts';
import { backoff } from '#core/backoff.ts';
import { isServerThere } from '#core/requests/connections.ts';
import type { SessionState } from '#core/session/auth.ts';

/** Fetches the workspace's code, which is not part of the first download. Called early, it saves the wait later. */
export const loadWorkspace = () => import('#workspace/Workspace.tsx');

/**
 * Goes on trying while the server is away, where a fresh page would be the browser's own error page. Fails when the code is
 * not to be had though the server is there: a new version may have replaced the files, and some browsers never ask again for
 * what has failed once.
 */
async function workspaceCode(tries: ReturnType<typeof backoff>) {
  for (let isReachable = false; ; ) {
    try {
      return await loadWorkspace();
    } catch (failure) {
      const wasReachable = isReachable;
      isReachable = await isServerThere();
      if (isReachable && wasReachable) throw failure;
      if (!isReachable) await tries.pause();
    }
  }
}

/**
 * The workspace once somebody is in and its code is here. Not `React.lazy`: that shows its placeholder for at least
 * 300 ms, and this is the wait of every start.
 */
export function useWorkspaceCode(status: SessionState['status']): ComponentType | null {
  const [loaded, setLoaded] = useState<{ readonly Workspace: ComponentType } | null>(null);
  useEffect(() => {
    // While somebody types their name, the other side of the door gets ready.
    if (status === 'unauthenticated')
      void ignoreFailure(loadWorkspace(), 'it is asked for again once they are in');
    if (status !== 'authenticated') return;
    const tries = backoff(2_000);
    workspaceCode(tries).then(setLoaded, error =>
      // Thrown while drawing, so that the crash boundary reloads the page.
      setLoaded(() => {
        throw error;
      }),
    );
    return tries.stop;
  }, [status]);
  return loaded?.Workspace ?? null;
}
