import { useMemo } from 'react';
import type { Server } from '#contract/places/servers.ts';
import { useAuth } from '../session/auth.ts';
import { rightsIn } from './rights.ts';
import { useCurrentList } from './serverLists.ts';
import { useServers } from './servers.ts';

export const useCurrentServer = (): Server | undefined =>
  useServers(({ servers, currentId }) => servers.find(({ id }) => id === currentId));

/** What the user may do in the current server; undefined without one. */
export function useRights(): ReturnType<typeof rightsIn> | undefined {
  const server = useCurrentServer();
  const members = useCurrentList('members');
  const userId = useAuth(state => state.user?.id);
  return useMemo(
    () => (server && userId ? rightsIn(server, members, userId) : undefined),
    [server, members, userId],
  );
}
