/*
 * Looks up the current server in the servers store, and combines a server with its member list and
 * the signed-in user to tell what that user can do there.
 */
import { useMemo } from 'react';
import type { Server } from '#contract/places/servers.ts';
import { useAuth } from '../session/auth.ts';
import { getPermissions } from './permissions.ts';
import { useServerList } from './serverLists.ts';
import { useServers } from './servers.ts';

export const useCurrentServer = (): Server | undefined =>
  useServers(({ servers, currentId }) => servers.find(({ id }) => id === currentId));

/** Returns what the user can do on a server, by default the current one. Undefined without a server. */
export function usePermissions(ofServer?: string): ReturnType<typeof getPermissions> | undefined {
  const currentId = useServers(state => state.currentId);
  const serverId = ofServer ?? currentId;
  const server = useServers(({ servers }) => servers.find(({ id }) => id === serverId));
  // Until the members have loaded, the permissions are worked out from an empty list, and again
  // once the list arrives.
  const members = useServerList(serverId, 'members');
  const userId = useAuth(state => state.user?.id);
  return useMemo(
    () => (server && userId ? getPermissions(server, members ?? [], userId) : undefined),
    [server, members, userId],
  );
}
