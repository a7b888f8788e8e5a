import type { Channel, ServerMember } from '#contract/places/servers.ts';
import { ignoreFailure } from '../async.ts';
import { api } from '../requests/api.ts';

/** Server id → its channels, loaded on first need and kept for the page. */
export const homeChannelsCache = new Map<string, readonly Channel[]>();

/** Server id → its members, loaded when somebody is in one of its voice channels and kept for the page. */
export const homeMembersCache = new Map<string, readonly ServerMember[]>();

/** Fills the channel cache for these servers. One that fails is tried again by the next call. */
export async function loadHomeChannels(serverIds: readonly string[]): Promise<void> {
  const load = async (id: string) => homeChannelsCache.set(id, await api.serverChannels(id));
  const missing = serverIds.filter(id => !homeChannelsCache.has(id));
  await Promise.all(missing.map(id => ignoreFailure(load(id), 'the next call tries again')));
}

/** Fills the member cache for these servers. One that fails is left without faces. */
export async function loadHomeMembers(serverIds: readonly string[]): Promise<void> {
  const missing = serverIds.filter(id => !homeMembersCache.has(id));
  await Promise.all(
    missing.map(async id => homeMembersCache.set(id, await api.serverMembers(id).catch(() => []))),
  );
}
