import { create } from 'zustand';
import type { Channel, ChannelCategory, ServerMember } from '#contract/places/servers.ts';
import { latestOnly } from '../async.ts';
import { api } from '../requests/api.ts';
import { keepSame } from '../sameRecords.ts';
import { useServers } from './servers.ts';

export type ServerLists = {
  readonly channels: readonly Channel[];
  readonly categories: readonly ChannelCategory[];
  readonly members: readonly ServerMember[];
};

type ServerListsState = {
  /** By server id, so that no list can ever stand under another server's name. */
  readonly byServer: Readonly<Record<string, ServerLists>>;
  /** The server whose last load failed. */
  readonly failedId: string | null;
};

const NO_LISTS: ServerLists = { channels: [], categories: [], members: [] };

export const useServerLists = create<ServerListsState>()(() => ({ byServer: {}, failedId: null }));

/** What was last loaded of a server; undefined before that. */
export const listsOf = (serverId: string | null): ServerLists | undefined =>
  useServerLists.getState().byServer[serverId ?? ''];

function keep(serverId: string, change: Partial<ServerLists>): void {
  const { byServer } = useServerLists.getState();
  const lists = { ...NO_LISTS, ...byServer[serverId], ...change };
  useServerLists.setState({ byServer: { ...byServer, [serverId]: lists } });
}

const beginLoad = latestOnly();
const beginMembers = latestOnly();

/** An answer that comes after a newer load has begun is dropped. */
export async function loadServerLists(serverId: string): Promise<void> {
  const isLatest = beginLoad();
  const isLatestMembers = beginMembers();
  try {
    const [channels, members, categories] = await Promise.all([
      api.serverChannels(serverId),
      api.serverMembers(serverId),
      api.serverCategories(serverId).catch(() => []),
    ]);
    if (!isLatest()) return;
    const known = listsOf(serverId) ?? NO_LISTS;
    keep(serverId, {
      channels: keepSame(known.channels, channels),
      categories: keepSame(known.categories, categories),
      members: isLatestMembers() ? keepSame(known.members, members) : known.members,
    });
    useServerLists.setState({ failedId: null });
  } catch {
    if (isLatest()) useServerLists.setState({ failedId: serverId });
  }
}

/** Of a server whose lists are known. After a failure they stay as they are. */
export async function loadMembers(serverId: string): Promise<void> {
  const isLatest = beginMembers();
  const members = await api.serverMembers(serverId).catch(() => null);
  const known = listsOf(serverId);
  if (members && known && isLatest()) keep(serverId, { members: keepSame(known.members, members) });
}

/** One of the current server's lists. Empty until it is loaded. */
export function useCurrentList<Name extends keyof ServerLists>(name: Name): ServerLists[Name] {
  const serverId = useServers(state => state.currentId);
  return useServerLists(({ byServer }) => (byServer[serverId ?? ''] ?? NO_LISTS)[name]);
}

/** Whether it is known what the current server holds, or that there is none. */
export function useIsServerKnown(): boolean {
  const serverId = useServers(state => state.currentId);
  const isLoaded = useServers(state => state.loaded);
  const hasLists = useServerLists(({ byServer }) => byServer[serverId ?? ''] !== undefined);
  return serverId === null ? isLoaded : hasLists;
}

/** Shows a channel that was just made, before the lists are loaded again. */
export function addChannel(serverId: string, channel: Channel): void {
  const { channels } = listsOf(serverId) ?? NO_LISTS;
  if (!channels.some(({ id }) => id === channel.id)) keep(serverId, { channels: [...channels, channel] });
}
