import { create } from 'zustand';
import type { Server, ServerUpdate } from '#contract/places/servers.ts';
import { askedAgain, ignoreFailure, whileMissing } from '../async.ts';
import { hearHub } from '../hub/hearHub.ts';
import { subscribeMissed } from '../hub/missed.ts';
import { together } from '../listeners.ts';
import { api } from '../requests/api.ts';
import { makeOnce, type Writing } from '../requests/makeOnce.ts';
import { keepSame } from '../sameRecords.ts';

/** What the icon of a server without a colour or a picture of its own is painted with. */
export const SERVER_COLOR = '#6d5cff';

type ServersState = {
  readonly servers: readonly Server[];
  /** The selected server. */
  readonly currentId: string | null;
  /** The last load failed, and there is no list yet. */
  readonly failed: boolean;
  /** The list has been loaded at least once. */
  readonly loaded: boolean;
};

/** Failures reach the caller and change nothing. */
type ServersActions = {
  start(): () => void;
  load(): Promise<void>;
  select(serverId: string): void;
  /** Whoever still waits for the new server then goes there. */
  create(written: Writing, name: string, iconColor: string): Promise<Server>;
  /** By invite code. */
  join(written: Writing, code: string): Promise<Server>;
  update(serverId: string, changes: ServerUpdate): Promise<void>;
  remove(serverId: string): Promise<void>;
};

/** The selection stays as long as its server is there. */
function selectedIn(servers: readonly Server[], currentId: string | null): string | null {
  return servers.some(({ id }) => id === currentId) ? currentId : (servers[0]?.id ?? null);
}

/** The servers the user belongs to, and which one is selected. */
export const useServers = create<ServersState & ServersActions>()((set, get) => {
  const list = askedAgain(api.servers);
  const loadQuietly = () => ignoreFailure(get().load(), 'it is loaded again before long');

  /** Shows what the server has accepted. What was asked for before may not know of it, and others change the list too. */
  function change(next: Partial<ServersState>): void {
    list.outdate();
    set(next);
    void loadQuietly();
  }

  function add(server: Server): Server {
    const { servers, currentId } = get();
    // Its `ServersChanged` may have brought it before the answer.
    const isListed = servers.some(({ id }) => id === server.id);
    change({ servers: isListed ? servers : [...servers, server], currentId: currentId ?? server.id });
    return server;
  }

  const createServer = makeOnce((name: string, iconColor: string) => ({
    known: get().loaded ? get().servers : undefined,
    list: api.servers,
    isIt: server => server.name === name,
    send: () => api.createServer(name, iconColor),
  }));
  /** A code that has let one in works no more. */
  const joinServer = makeOnce((code: string) => ({
    known: get().loaded ? get().servers : undefined,
    list: api.servers,
    isIt: () => true,
    send: () => api.joinServer(code),
  }));

  return {
    servers: [],
    currentId: null,
    failed: false,
    loaded: false,

    start() {
      const load = () => void loadQuietly();
      // With a role comes its name, which stands in the server's record.
      const stop = together([
        hearHub({ ServersChanged: load, RolesChanged: load }),
        subscribeMissed(load),
        whileMissing(list.isOld, loadQuietly),
      ]);
      load();
      return () => {
        stop();
        list.outdate();
        set({ servers: [], currentId: null, failed: false, loaded: false });
      };
    },

    async load() {
      const loaded = await list.load().catch(failure => {
        set({ failed: !get().loaded });
        throw failure;
      });
      if (!loaded) return;
      const servers = keepSame(get().servers, loaded);
      set({ servers, currentId: selectedIn(servers, get().currentId), loaded: true, failed: false });
    },

    select: serverId => set({ currentId: serverId }),
    create: async (...server) => add(await createServer(...server)),
    join: async (...code) => add(await joinServer(...code)),

    async update(serverId, changes) {
      const updated = await api.updateServer(serverId, changes);
      change({ servers: get().servers.map(server => (server.id === serverId ? updated : server)) });
    },

    async remove(serverId) {
      await api.deleteServer(serverId);
      const servers = get().servers.filter(({ id }) => id !== serverId);
      change({ servers, currentId: selectedIn(servers, get().currentId) });
    },
  };
});
