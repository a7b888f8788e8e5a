import { useEffect } from 'react';
import { create } from 'zustand';
import type { ServerRole } from '#contract/places/roles.ts';
import type { Channel, ChannelCategory, ServerMember } from '#contract/places/servers.ts';
import { getEntry } from '#rules/keys.ts';
import { debounce } from '../async.ts';
import { getHub } from '../hub/chatHub.ts';
import { subscribeMissed } from '../hub/missed.ts';
import { subscribeHubEvents } from '../hub/subscribeHubEvents.ts';
import { combineStops, createListeners } from '../listeners.ts';
import { reloadWhileMissing } from '../loading/sharedData.ts';
import { indexById } from '../records/byId.ts';
import { reuseEqualItems, reuseIfEqual } from '../records/equalRecords.ts';
import { api } from '../requests/api.ts';
import { sounds } from '../sounds/sounds.ts';
import { useServers } from './servers.ts';

export type ServerLists = {
  readonly channels: readonly Channel[];
  readonly categories: readonly ChannelCategory[];
  readonly members: readonly ServerMember[];
  readonly roles: readonly ServerRole[];
};
type ListName = keyof ServerLists;

type ServerListsState = {
  /**
   * The lists of each server, by its id, so that no list can appear under another server's name. A list is
   * missing until it is loaded.
   */
  readonly byServer: Readonly<Record<string, Partial<ServerLists>>>;
  /** Lists that could not be loaded the last time. Each entry is the list's name and the server's id. */
  readonly failed: readonly string[];
  start(): () => void;
};

/** The parts that are loaded separately. Channels include their categories, so that both appear together. */
type Part = Exclude<ListName, 'categories'>;
const getPart = (name: ListName): Part => (name === 'categories' ? 'channels' : name);
const getKey = (serverId: string, name: ListName) => `${getPart(name)} ${serverId}`;

/** Highest first, because a member is shown in the colour of their highest role. */
const sortRoles = (roles: readonly ServerRole[]) =>
  roles.toSorted((one, other) => other.position - one.position);

const REQUESTS: Readonly<Record<Part, (serverId: string) => Promise<Partial<ServerLists>>>> = {
  async channels(serverId) {
    const [channels, categories] = await Promise.all([
      api.serverChannels(serverId),
      // Without a response, the previous categories stay.
      api.serverCategories(serverId).catch(() => undefined),
    ]);
    return { channels, ...(categories && { categories }) };
  },
  async members(serverId) {
    const members = await api.serverMembers(serverId);
    return { members: members.map(member => ({ ...member, roles: sortRoles(member.roles) })) };
  },
  roles: async serverId => ({ roles: await api.serverRoles(serverId) }),
};

/** The current version of each part. It is increased when the loaded lists become outdated. */
const versions: Record<Part, number> = { channels: 0, members: 0, roles: 0 };
/** Makes every `followList` load its list again, unless that is up to date. */
const refreshFollowed = createListeners();

type Request = { readonly version: number; readonly done: Promise<void> };
/** The last request for each part of a server. Failed requests are removed. */
const requests = new Map<string, Request>();
/** The version of each part in the store. */
const savedVersions = new Map<string, number>();

/** The lists of all servers. They are loaded when first needed, and again when they may have changed. */
export const useServerLists = create<ServerListsState>()((set, get) => ({
  byServer: {},
  failed: [],
  start() {
    const stop = combineStops([
      subscribeHubEvents({
        ChannelsChanged() {
          invalidateLists('channels');
          loadAllSoon();
        },
        // Permissions decide which channels are visible. The event doesn't name the server, so the lists
        // on screen are loaded again.
        RolesChanged: () => invalidateLists('roles', 'members', 'channels'),
        MembersChanged() {
          invalidateLists('roles', 'members');
          sounds.notify();
        },
        CharacterChanged: () => invalidateLists('members'),
        DirectoryChanged: () => invalidateLists('members'),
      }),
      useServers.subscribe((now, before) => {
        if (now.servers !== before.servers) loadAllChannels();
      }),
      subscribeMissed(cause => {
        if (cause === 'sleep') return reloadShown();
        if (cause === 'return') invalidateLists('channels', 'members', 'roles');
        loadAllSoon();
      }),
      reloadWhileMissing(
        () => get().failed.length > 0,
        async () => {
          refreshFollowed.emit();
          loadAllChannels();
        },
      ),
    ]);
    return () => {
      stop();
      refreshSoon.cancel();
      loadAllSoon.cancel();
      requests.clear();
      set({ byServer: {}, failed: [] });
    };
  },
}));

/** Loads the current server's lists again after a sleep. For the other servers, the live connection reports changes. */
function reloadShown(): void {
  const { currentId } = useServers.getState();
  for (const name of ['channels', 'members', 'roles'] as const) requests.delete(`${name} ${currentId}`);
  refreshFollowed.emit();
}

/**
 * Loads the channels of all servers, because unread messages also count in servers that the user hasn't opened yet. Waits
 * for the live connection, so that the requests for the first screen come first.
 */
function loadAllChannels(): void {
  if (getHub().state !== 'Connected') return;
  for (const { id } of useServers.getState().servers) void loadList(id, 'channels');
}

function withLoaded(known: Partial<ServerLists> | undefined, loaded: Partial<ServerLists>) {
  return {
    ...known,
    ...(loaded.channels && { channels: reuseEqualItems(known?.channels ?? [], loaded.channels) }),
    ...(loaded.categories && { categories: reuseEqualItems(known?.categories ?? [], loaded.categories) }),
    ...(loaded.members && { members: reuseEqualItems(known?.members ?? [], loaded.members) }),
    ...(loaded.roles && { roles: reuseEqualItems(known?.roles ?? [], loaded.roles) }),
  };
}

function save(serverId: string, loaded: Partial<ServerLists>): void {
  const { byServer } = useServerLists.getState();
  useServerLists.setState({ byServer: { ...byServer, [serverId]: withLoaded(byServer[serverId], loaded) } });
}

function setFailed(key: string, hasFailed: boolean): void {
  const { failed } = useServerLists.getState();
  if (failed.includes(key) === hasFailed) return;
  useServerLists.setState({ failed: hasFailed ? [...failed, key] : failed.filter(other => other !== key) });
}

/**
 * Loads a list unless it is up to date. Resolves when it has loaded or failed. After a failure, the previous list stays.
 */
export function loadList(serverId: string, name: ListName): Promise<void> {
  const part = getPart(name);
  const key = getKey(serverId, name);
  const version = versions[part];
  const last = requests.get(key);
  if (last?.version === version) return last.done;

  const isLatest = () => requests.get(key) === request;
  const load = async () => {
    const loaded = await REQUESTS[part](serverId).catch(() => null);
    // This response is outdated, so its callers wait for the newer one.
    if (!isLatest()) return requests.get(key)?.done;
    if (loaded) {
      savedVersions.set(key, version);
      save(serverId, loaded);
    }
    // If only the categories have failed, the channels are shown without them, and the categories are loaded again later.
    const lacksCategories = part === 'channels' && loaded !== null && !loaded.categories;
    if (!loaded || lacksCategories) requests.delete(key);
    setFailed(key, loaded === null);
    if (part === 'channels') setFailed(`categories ${serverId}`, lacksCategories);
  };
  const request: Request = { version, done: load() };
  requests.set(key, request);
  return request.done;
}

/**
 * A change by the user is reported twice within a moment: by the hub and by the request's response. One reload is enough.
 */
const refreshSoon = debounce(refreshFollowed.emit, 30);
const loadAllSoon = debounce(loadAllChannels, 30);

function outdate(parts: readonly Part[]): void {
  for (const part of parts) versions[part] += 1;
}

/** Marks lists as outdated. Lists on screen are loaded again soon, others when they are next needed. */
export function invalidateLists(...parts: readonly Part[]): void {
  outdate(parts);
  refreshSoon();
}

/** Loads lists again after a change to a server. Resolves when they have loaded or failed. */
export async function reloadLists(serverId: string, ...parts: readonly Part[]): Promise<void> {
  outdate(parts);
  refreshFollowed.emit();
  await Promise.all(parts.map(part => loadList(serverId, part)));
}

/** Loads a list and keeps it up to date. Returns a function that stops it. */
export function followList(serverId: string, name: ListName): () => void {
  void loadList(serverId, name);
  return refreshFollowed.add(() => void loadList(serverId, name));
}

/** True if the list is up to date. False while it is loading again, and after a failure. */
export const isFresh = (serverId: string, name: ListName): boolean =>
  savedVersions.get(getKey(serverId, name)) === versions[getPart(name)];

/** Returns the lists of a server that have been loaded. */
export const getServerLists = (serverId: string | null): Partial<ServerLists> =>
  useServerLists.getState().byServer[serverId ?? ''] ?? {};

/** Returns a list of a server, and keeps it up to date while the view is mounted. Undefined until loaded. */
export function useServerList<Name extends ListName>(serverId: string | null, name: Name) {
  useEffect(() => (serverId === null ? undefined : followList(serverId, name)), [serverId, name]);
  return useServerLists(({ byServer }): ServerLists[Name] | undefined => byServer[serverId ?? '']?.[name]);
}

/** Returns a list of the current server. Empty until loaded. */
export function useCurrentList<Name extends ListName>(name: Name): ServerLists[Name] {
  return (
    useServerList(
      useServers(state => state.currentId),
      name,
    ) ?? NOTHING[name]
  );
}
const NOTHING: ServerLists = { channels: [], categories: [], members: [], roles: [] };

/** True if the current server's list is loaded, or if there is no server. */
export function useIsServerKnown(name: ListName = 'channels'): boolean {
  const serverId = useServers(state => state.currentId);
  const isLoaded = useServers(state => state.loaded);
  const hasList = useServerLists(({ byServer }) => byServer[serverId ?? '']?.[name] !== undefined);
  return serverId === null ? isLoaded : hasList;
}

export const hasListFailed = (
  { failed }: Pick<ServerListsState, 'failed'>,
  serverId: string | null,
  name: ListName,
): boolean => failed.includes(`${name} ${serverId}`);

export const useHasListFailed = (serverId: string | null, name: ListName): boolean =>
  useServerLists(state => hasListFailed(state, serverId, name));

/** Returns a list of a server, with the error text and the function to try again. */
export function useLoadedList<Name extends ListName>(serverId: string | null, name: Name) {
  const data = useServerList(serverId, name);
  const error = useHasListFailed(serverId, name) ? `Could not load ${name}.` : '';
  return { data, error, reload: async () => serverId !== null && loadList(serverId, name) };
}

type NewChannel = Pick<Channel, 'name' | 'type'> & { readonly categoryId?: string | null };

/** Creates a channel, shows it immediately and returns it. */
export async function createChannel(
  serverId: string,
  { name, type, categoryId }: NewChannel,
): Promise<Channel> {
  const made = await api.createChannel(serverId, name, type, undefined, categoryId);
  const { channels = [] } = getServerLists(serverId);
  if (!channels.some(({ id }) => id === made.id)) save(serverId, { channels: [...channels, made] });
  // Requests that were sent earlier don't include the new channel.
  void reloadLists(serverId, 'channels');
  return made;
}

type ServerOfChannel = Readonly<Record<string, string>>;
let derived: { readonly from: ServerListsState['byServer']; readonly map: ServerOfChannel } = {
  from: {},
  map: {},
};

/** Returns the server id of each channel, for all servers. Returns the same object until a channel is added or removed. */
export function getChannelServers({ byServer }: Pick<ServerListsState, 'byServer'>): ServerOfChannel {
  if (derived.from !== byServer) {
    const pairs = Object.entries(byServer).flatMap(([serverId, { channels = [] }]) =>
      channels.map(({ id }) => [id, serverId]),
    );
    derived = { from: byServer, map: reuseIfEqual(derived.map, Object.fromEntries(pairs)) };
  }
  return derived.map;
}

export const findServerOfChannel = (channelId: string): string | undefined =>
  getEntry(getChannelServers(useServerLists.getState()), channelId);

export const membersById = indexById<ServerMember>;
