import { useEffect } from 'react';
import { create } from 'zustand';
import type { ServerRole } from '#contract/places/roles.ts';
import type { Channel, ChannelCategory, ServerMember } from '#contract/places/servers.ts';
import { getEntry } from '#rules/keys.ts';
import { debounce, wait } from '../async.ts';
import { getHub } from '../hub/chatHub.ts';
import { subscribeMissed } from '../hub/missed.ts';
import { subscribeHubEvents } from '../hub/subscribeHubEvents.ts';
import { combineStops, createListeners } from '../listeners.ts';
import { playAlert } from '../notifications/notify.ts';
import { indexById } from '../records/byId.ts';
import { reuseEqualItems, reuseIfEqual } from '../records/equalRecords.ts';
import { api } from '../requests/api.ts';
import { makeOnce, type Submission } from '../requests/makeOnce.ts';
import { useServers } from './servers.ts';

/** What a server holds. */
export type ServerLists = {
  readonly channels: readonly Channel[];
  readonly categories: readonly ChannelCategory[];
  readonly members: readonly ServerMember[];
  readonly roles: readonly ServerRole[];
};
type ListName = keyof ServerLists;

type ServerListsState = {
  /** By server id, so that no list can ever stand under another server's name. A list is missing until it is loaded. */
  readonly byServer: Readonly<Record<string, Partial<ServerLists>>>;
  /** What could not be loaded the last time: a list's name and the server's id. */
  readonly failed: readonly string[];
  start(): () => void;
};

/** Lists that are loaded together, so that no picture shows the one without the other. */
type Part = Exclude<ListName, 'categories'>;
const partOf = (name: ListName): Part => (name === 'categories' ? 'channels' : name);
const keyOf = (serverId: string, name: ListName) => `${partOf(name)} ${serverId}`;

const REQUESTS: Readonly<Record<Part, (serverId: string) => Promise<Partial<ServerLists>>>> = {
  async channels(serverId) {
    const [channels, categories] = await Promise.all([
      api.serverChannels(serverId),
      // Without an answer, those known before stay.
      api.serverCategories(serverId).catch(() => undefined),
    ]);
    return { channels, ...(categories && { categories }) };
  },
  members: async serverId => ({ members: await api.serverMembers(serverId) }),
  roles: async serverId => ({ roles: await api.serverRoles(serverId) }),
};

/** What could not be loaded is asked for again by itself. */
const RETRY_MS = 5_000;

/** Rises when what was loaded before is out of date. */
const versions: Record<Part, number> = { channels: 0, members: 0, roles: 0 };
/** Calls all who keep a list fresh. */
const checkAgain = createListeners();

type Request = { readonly version: number; readonly done: Promise<void> };
/** The last request for each part of a server. One that failed is forgotten. */
const requests = new Map<string, Request>();
/** The version of each part that is kept here. */
const kept = new Map<string, number>();

/** The lists of all servers: loaded when somebody needs them, and again when what they tell of has changed. */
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
        // Other rights show other channels. The event does not name the server, so the lists on screen are loaded again.
        RolesChanged: () => invalidateLists('roles', 'members', 'channels'),
        MembersChanged() {
          invalidateLists('roles', 'members');
          playAlert('notify');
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
    ]);
    const again = setInterval(() => {
      if (get().failed.length === 0) return;
      checkAgain.call();
      loadAllChannels();
    }, RETRY_MS);
    return () => {
      stop();
      clearInterval(again);
      lookSoon.cancel();
      loadAllSoon.cancel();
      requests.clear();
      arrived = [];
      set({ byServer: {}, failed: [] });
    };
  },
}));

/** A live connection tells of changes: after a mere sleep, only what is before the user's eyes is asked for again. */
function reloadShown(): void {
  const { currentId } = useServers.getState();
  for (const name of ['channels', 'members', 'roles'] as const) requests.delete(`${name} ${currentId}`);
  checkAgain.call();
}

/**
 * What was written in a server counts before the user has been there, so all channels are known. That waits for the live
 * connection, since the first picture needs the requests more.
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

type Arrived = {
  readonly serverId: string;
  readonly loaded: Partial<ServerLists>;
  /** Tells that it is in the store now. */
  onKeep?(): void;
};
/** What has come and is not in the store yet, in the order in which it came. */
let arrived: readonly Arrived[] = [];
let keptSoon: Promise<void> | null = null;

function keepArrived(): void {
  if (arrived.length === 0) return;
  const byServer = { ...useServerLists.getState().byServer };
  for (const { serverId, loaded, onKeep } of arrived) {
    byServer[serverId] = withLoaded(byServer[serverId], loaded);
    onKeep?.();
  }
  arrived = [];
  useServerLists.setState({ byServer });
}

function keep(one: Arrived): void {
  arrived = [...arrived, one];
  keepArrived();
}

/** Every change has all screens look again, and at the start a hundred servers may answer in a second. */
const KEPT_TOGETHER_MS = 50;

/** Keeps what the current server holds at once, and what others hold together with what comes close after it. */
async function keepSoon(one: Arrived): Promise<void> {
  if (one.serverId === useServers.getState().currentId) return keep(one);
  arrived = [...arrived, one];
  keptSoon ??= wait(KEPT_TOGETHER_MS).then(() => {
    keptSoon = null;
    keepArrived();
  });
  return keptSoon;
}

function noteFailure(key: string, hasFailed: boolean): void {
  const { failed } = useServerLists.getState();
  if (failed.includes(key) === hasFailed) return;
  useServerLists.setState({ failed: hasFailed ? [...failed, key] : failed.filter(other => other !== key) });
}

/** Finishes when the list is up to date, or could not be loaded: then it stays as it was. Asks the server only if needed. */
export function loadList(serverId: string, name: ListName): Promise<void> {
  const part = partOf(name);
  const key = keyOf(serverId, name);
  const version = versions[part];
  const last = requests.get(key);
  if (last?.version === version) return last.done;

  const isLatest = () => requests.get(key) === request;
  const load = async () => {
    const loaded = await REQUESTS[part](serverId).catch(() => null);
    // Callers whose answer is out of date wait for the newer one.
    if (!isLatest()) return requests.get(key)?.done;
    if (loaded) {
      await keepSoon({ serverId, loaded, onKeep: () => kept.set(key, version) });
      if (!isLatest()) return requests.get(key)?.done;
    }
    // Channels are shown without their categories, which are asked for again.
    const lacksCategories = part === 'channels' && loaded !== null && !loaded.categories;
    if (!loaded || lacksCategories) requests.delete(key);
    noteFailure(key, loaded === null);
    if (part === 'channels') noteFailure(`categories ${serverId}`, lacksCategories);
  };
  const request: Request = { version, done: load() };
  requests.set(key, request);
  return request.done;
}

/** One's own change is told twice, close together: by the hub and by the request's answer. */
const lookSoon = debounce(checkAgain.call, 30);
const loadAllSoon = debounce(loadAllChannels, 30);

function outdate(parts: readonly Part[]): void {
  for (const part of parts) versions[part] += 1;
}

/** Has these lists loaded again: soon where they are shown, else when they are next needed. */
export function invalidateLists(...parts: readonly Part[]): void {
  outdate(parts);
  lookSoon();
}

/** The same after a change to one server: finishes when its lists are here, or could not be loaded. */
export async function reloadLists(serverId: string, ...parts: readonly Part[]): Promise<void> {
  outdate(parts);
  checkAgain.call();
  await Promise.all(parts.map(part => loadList(serverId, part)));
}

/** Loads the list and keeps it fresh. Gives the function that ends it. */
export function followList(serverId: string, name: ListName): () => void {
  void loadList(serverId, name);
  return checkAgain.add(() => void loadList(serverId, name));
}

/** Whether the list is up to date. False while it is loaded again, and after a failure. */
export const isFresh = (serverId: string, name: ListName): boolean =>
  kept.get(keyOf(serverId, name)) === versions[partOf(name)];

/** What is known of a server now. */
export const getServerLists = (serverId: string | null): Partial<ServerLists> =>
  useServerLists.getState().byServer[serverId ?? ''] ?? {};

/** One of a server's lists, loaded and kept fresh while the view is there. Undefined until it is loaded. */
export function useServerList<Name extends ListName>(serverId: string | null, name: Name) {
  useEffect(() => (serverId === null ? undefined : followList(serverId, name)), [serverId, name]);
  return useServerLists(({ byServer }): ServerLists[Name] | undefined => byServer[serverId ?? '']?.[name]);
}

/** The current server's list. Empty until it is loaded. */
export function useCurrentList<Name extends ListName>(name: Name): ServerLists[Name] {
  return (
    useServerList(
      useServers(state => state.currentId),
      name,
    ) ?? NOTHING[name]
  );
}
const NOTHING: ServerLists = { channels: [], categories: [], members: [], roles: [] };

/** Whether the current server's list is known, or that there is no server. */
export function useIsServerKnown(name: ListName = 'channels'): boolean {
  const serverId = useServers(state => state.currentId);
  const isLoaded = useServers(state => state.loaded);
  const hasList = useServerLists(({ byServer }) => byServer[serverId ?? '']?.[name] !== undefined);
  return serverId === null ? isLoaded : hasList;
}

/** Whether the list could not be loaded the last time. */
export const useHasListFailed = (serverId: string | null, name: ListName): boolean =>
  useServerLists(({ failed }) => serverId !== null && failed.includes(`${name} ${serverId}`));

/** One of a server's lists, with what a view says while it is not there. */
export function useLoadedList<Name extends ListName>(serverId: string | null, name: Name) {
  const data = useServerList(serverId, name);
  const error = useHasListFailed(serverId, name) ? `Could not load ${name}.` : '';
  return { data, error, reload: async () => serverId !== null && loadList(serverId, name) };
}

export type NewChannel = Pick<Channel, 'name' | 'type'> & { readonly categoryId?: string | null };

const makeChannel = makeOnce((serverId: string, { name, type, categoryId }: NewChannel) => ({
  known: getServerLists(serverId).channels,
  list: () => api.serverChannels(serverId),
  isIt: channel => channel.name === name && channel.type === type,
  send: () => api.createChannel(serverId, name, type, undefined, categoryId),
}));

/** Makes a channel and shows it at once. A failure reaches the caller; the next try makes no second one. */
export async function createChannel(
  written: Submission,
  serverId: string,
  channel: NewChannel,
): Promise<void> {
  const made = await makeChannel(written, serverId, channel);
  const { channels = [] } = getServerLists(serverId);
  if (!channels.some(({ id }) => id === made.id))
    keep({ serverId, loaded: { channels: [...channels, made] } });
  // Answers to earlier requests lack it.
  void reloadLists(serverId, 'channels');
}

type ServerOfChannel = Readonly<Record<string, string>>;
let derived: { readonly from: ServerListsState['byServer']; readonly map: ServerOfChannel } = {
  from: {},
  map: {},
};

/** Channel id → server id, of all servers. The same object until a channel comes or goes. */
export function channelServers({ byServer }: Pick<ServerListsState, 'byServer'>): ServerOfChannel {
  if (derived.from !== byServer) {
    const pairs = Object.entries(byServer).flatMap(([serverId, { channels = [] }]) =>
      channels.map(({ id }) => [id, serverId]),
    );
    derived = { from: byServer, map: reuseIfEqual(derived.map, Object.fromEntries(pairs)) };
  }
  return derived.map;
}

/** The server that the channel belongs to, as far as known. */
export const findServerOfChannel = (channelId: string): string | undefined =>
  getEntry(channelServers(useServerLists.getState()), channelId);

export const membersById = indexById<ServerMember>;
