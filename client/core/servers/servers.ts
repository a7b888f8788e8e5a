import { create } from 'zustand';
import type { Server, ServerUpdate } from '#contract/places/servers.ts';
import { isUnavailable } from '../asking/loader.ts';
import { createSharedList } from '../asking/sharedData.ts';
import { subscribeHubEvents } from '../hub/subscribeHubEvents.ts';
import { api } from '../requests/api.ts';
import { ensureRemoved } from '../requests/ensureRemoved.ts';
import { isRefused } from '../requests/failure.ts';
import { makeOnce, type Submission } from '../requests/makeOnce.ts';

/** What the icon of a server without a colour or a picture of its own is painted with. */
export const SERVER_COLOR = '#6d5cff';

/** The servers that the user belongs to. */
export const serverList = createSharedList<Server>({
  load: () => api.servers(),
  // With a role comes its name, which stands in the server's record.
  follow: reload => subscribeHubEvents({ ServersChanged: reload, RolesChanged: reload }),
});

type ServersState = {
  readonly servers: readonly Server[];
  /** The selected server. */
  readonly currentId: string | null;
  /** The list has been loaded at least once. */
  readonly loaded: boolean;
};

/** Failures reach the caller and change nothing. */
type ServersActions = {
  select(serverId: string): void;
  /** Opens the new server, unless the user has gone elsewhere meanwhile. */
  create(written: Submission, name: string, iconColor: string): Promise<Server>;
  /** By invite code. */
  join(written: Submission, code: string): Promise<Server>;
  update(serverId: string, changes: ServerUpdate): Promise<void>;
  remove(serverId: string): Promise<void>;
};

const NOTHING: ServersState = { servers: [], currentId: null, loaded: false };

/** The selection stays as long as its server is there. */
function selectedIn(servers: readonly Server[], currentId: string | null): string | null {
  return servers.some(({ id }) => id === currentId) ? currentId : (servers[0]?.id ?? null);
}

/** The servers the user belongs to, and which one is selected: both change in the same moment. */
export const useServers = create<ServersState & ServersActions>()((set, get) => {
  serverList.store.subscribe(shown => {
    const { data: servers } = shown;
    if (servers) set({ servers, currentId: selectedIn(servers, get().currentId), loaded: true });
    // Their user has gone.
    else if (!isUnavailable(shown)) set(NOTHING);
  });

  async function add(server: Server): Promise<Server> {
    // Its `ServersChanged` may have brought it before the answer.
    await serverList.change(servers =>
      servers.some(({ id }) => id === server.id) ? servers : [...servers, server],
    );
    return server;
  }

  const createServer = makeOnce((name: string, iconColor: string) => ({
    known: serverList.now(),
    list: api.servers,
    isIt: server => server.name === name,
    send: () => api.createServer(name, iconColor),
  }));
  const joinServer = makeOnce(async (code: string) => ({
    known: serverList.now() ?? (await api.servers()),
    // Only the code tells which server it is for, so it is tried again first. Once it has let the user in, it works no more.
    list: () =>
      api.joinServer(code).then(
        server => [server],
        failure => {
          if (isRefused(failure)) return api.servers();
          throw failure;
        },
      ),
    isIt: () => true,
    send: () => api.joinServer(code),
  }));

  return {
    ...NOTHING,
    select: serverId => set({ currentId: serverId }),
    create: async (...server) => add(await createServer(...server)),
    join: async (...code) => add(await joinServer(...code)),
    async update(serverId, changes) {
      // Its answer may come so late that somebody else has changed the server since.
      await api.updateServer(serverId, changes).finally(serverList.reload);
    },
    async remove(serverId) {
      await ensureRemoved(serverId, api.deleteServer(serverId), api.servers);
      await serverList.change(servers => servers.filter(({ id }) => id !== serverId));
    },
  };
});
