import { create } from 'zustand';
import type { Server, ServerUpdate } from '#contract/places/servers.ts';
import { subscribeHubEvents } from '../hub/subscribeHubEvents.ts';
import { isUnavailable } from '../loading/loader.ts';
import { createSharedList } from '../loading/sharedData.ts';
import { api } from '../requests/api.ts';

/** Background of server icons without their own colour or picture. */
export const SERVER_COLOR = '#6d5cff';

export const serverList = createSharedList<Server>({
  load: () => api.servers(),
  // A server's record contains the name of the user's role.
  follow: reload => subscribeHubEvents({ ServersChanged: reload, RolesChanged: reload }),
});

type ServersState = {
  readonly servers: readonly Server[];
  readonly currentId: string | null;
  /** The list has been loaded at least once. */
  readonly loaded: boolean;
};

/** All requests reject on failure. After a refusal, nothing has changed. */
type ServersActions = {
  select(serverId: string): void;
  /** Creates a server. It is selected if no other server is. */
  create(name: string, iconColor: string): Promise<Server>;
  join(code: string): Promise<Server>;
  update(serverId: string, changes: ServerUpdate): Promise<void>;
  remove(serverId: string): Promise<void>;
};

const NOTHING: ServersState = { servers: [], currentId: null, loaded: false };

/** Returns the selected server while it exists, and the first one otherwise. */
function getSelectedId(servers: readonly Server[], currentId: string | null): string | null {
  return servers.some(({ id }) => id === currentId) ? currentId : (servers[0]?.id ?? null);
}

/** The user's servers, and which one is selected. Both change together. */
export const useServers = create<ServersState & ServersActions>()((set, get) => {
  serverList.store.subscribe(shown => {
    const { data: servers } = shown;
    if (servers) set({ servers, currentId: getSelectedId(servers, get().currentId), loaded: true });
    // The user has signed out.
    else if (!isUnavailable(shown)) set(NOTHING);
  });

  async function add(server: Server): Promise<Server> {
    // The `ServersChanged` event may have added the server before the response arrived.
    await serverList.change(servers =>
      servers.some(({ id }) => id === server.id) ? servers : [...servers, server],
    );
    return server;
  }

  return {
    ...NOTHING,
    select: serverId => set({ currentId: serverId }),
    create: async (name, iconColor) => add(await api.createServer(name, iconColor)),
    join: async code => add(await api.joinServer(code)),
    async update(serverId, changes) {
      // The response may be so late that someone else has changed the server since, so load the list again.
      await api.updateServer(serverId, changes).finally(serverList.reload);
    },
    async remove(serverId) {
      await api.deleteServer(serverId).finally(serverList.reload);
    },
  };
});
