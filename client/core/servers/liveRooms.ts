import { useMemo, useState } from 'react';
import type { Channel, Server } from '#contract/places/servers.ts';
import { isUnavailable } from '../loading/loader.ts';
import { useLoungePresence } from '../people/loungePresence.ts';
import { useIsPresenceKnown } from '../people/presence.ts';
import { useVoicePresence } from '../people/voicePresence.ts';
import { hasListFailed, loadList, useServerLists } from './serverLists.ts';
import { serverList, useServers } from './servers.ts';

/** A voice channel with at least one person in it. */
export type LiveRoom = {
  readonly channel: Channel;
  readonly server: Server;
  readonly userIds: readonly string[];
  /** Number of people in its 3D room. */
  readonly in3d: number;
};

type VoiceChannels = {
  /** The users in each voice channel, and those in its 3D room, by channel id. */
  readonly presence: Readonly<Record<string, readonly string[]>>;
  readonly lounge: Readonly<Record<string, ReadonlySet<string>>>;
  readonly servers: readonly Server[];
  readonly lists: Readonly<Record<string, { readonly channels?: readonly Channel[] }>>;
};

/** Returns all occupied voice channels of the given servers, the busiest first. */
export function occupiedVoiceChannels({ presence, lounge, servers, lists }: VoiceChannels): LiveRoom[] {
  const rooms = servers.flatMap(server =>
    (lists[server.id]?.channels ?? [])
      .filter(({ type }) => type === 'Voice')
      .map(channel => ({
        channel,
        server,
        userIds: presence[channel.id] ?? [],
        in3d: lounge[channel.id]?.size ?? 0,
      })),
  );
  return rooms
    .filter(({ userIds }) => userIds.length > 0)
    .sort((a, b) => b.userIds.length - a.userIds.length || a.channel.name.localeCompare(b.channel.name));
}

/**
 * Returns all occupied voice channels, the busiest first. Undefined until the channels and the people in them are known.
 */
export function useLiveRooms(): readonly LiveRoom[] | undefined {
  const servers = useServers(state => state.servers);
  const isLoaded = useServers(state => state.loaded);
  const lists = useServerLists(state => state.byServer);
  const areListsKnown = useServerLists(state =>
    servers.every(({ id }) => state.byServer[id]?.channels || hasListFailed(state, id, 'channels')),
  );
  const presence = useVoicePresence(state => state.users);
  const lounge = useLoungePresence(state => state.byChannel);
  const rooms = useMemo(
    () => occupiedVoiceChannels({ presence, lounge, servers, lists }),
    [presence, lounge, servers, lists],
  );
  const isPresenceKnown = useIsPresenceKnown();
  const isKnown = isPresenceKnown && isLoaded && areListsKnown;
  // When a server is added later, its channels are missing at first. The rooms of the other servers stay on screen.
  const [wasKnown, setWasKnown] = useState(isKnown);
  if (isKnown && !wasKnown) setWasKnown(true);
  return wasKnown ? rooms : undefined;
}

/** True if some channels could not be loaded, so that rooms may be missing. Loading is also retried automatically. */
export function useAreRoomsMissing(): boolean {
  const servers = useServers(state => state.servers);
  const haveServersFailed = serverList.store(isUnavailable);
  return useServerLists(
    state =>
      haveServersFailed ||
      servers.some(({ id }) => !state.byServer[id]?.channels && hasListFailed(state, id, 'channels')),
  );
}

/** Resolves when the missing channels have loaded, or have failed again. */
export async function loadMissingRooms(): Promise<void> {
  if (!serverList.now()) await serverList.reload();
  await Promise.all(useServers.getState().servers.map(({ id }) => loadList(id, 'channels')));
}
