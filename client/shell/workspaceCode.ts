import { type ComponentType, useEffect, useState } from 'react';

/** Fetches the workspace's code, which is not part of the first download. Called early, it saves the wait later. */
export const loadWorkspace = () => import('#workspace/Workspace.tsx');

/**
 * The workspace once it is wanted and its code is here. Not `React.lazy`: that shows its placeholder for at least
 * 300 ms, and this is the wait of every start.
 */
export function useWorkspaceCode(wanted: boolean): ComponentType | null {
  const [loaded, setLoaded] = useState<{ readonly Workspace: ComponentType } | null>(null);
  useEffect(() => {
    if (!wanted) return;
    loadWorkspace().then(setLoaded, error =>
      // Thrown while drawing, so that the crash boundary reloads the page: a new version may have replaced the files.
      setLoaded(() => {
        throw error;
      }),
    );
  }, [wanted]);
  return loaded?.Workspace ?? null;
}
