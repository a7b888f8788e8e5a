import { type ComponentType, useEffect, useState } from 'react';
import { ignoreFailure } from '#core/async.ts';
import type { SessionState } from '#core/session/auth.ts';

/** Fetches the workspace's code, which is not part of the first download. Called early, it saves the wait later. */
export const loadWorkspace = () => import('#workspace/Workspace.tsx');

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
    loadWorkspace().then(setLoaded, error =>
      // Thrown while drawing, so that the crash boundary reloads the page: a new version may have replaced the files.
      setLoaded(() => {
        throw error;
      }),
    );
  }, [status]);
  return loaded?.Workspace ?? null;
}
