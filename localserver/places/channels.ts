import { randomUUID } from 'node:crypto';
import type { Channel, ChannelCategory, channelEndpoints } from '../../contract/places/servers.ts';
import type { Handlers } from '../handlers.ts';
import type { StoredServer } from '../house.ts';
import { serverFor } from './membership.ts';

const byPosition = (one: { position: number }, other: { position: number }) => one.position - other.position;

/** Adds a channel below the others. */
export function addChannel(
  { channels }: StoredServer,
  given: Pick<Channel, 'name' | 'type'> & Partial<Channel>,
): Channel {
  const channel: Channel = {
    id: randomUUID(),
    topic: null,
    categoryId: null,
    position: channels.size,
    roomTheme: given.type === 'Voice' ? 'Lounge' : 'None',
    backgroundUrl: null,
    ...given,
  };
  channels.set(channel.id, channel);
  return channel;
}

export function addCategory({ categories }: StoredServer, name: string): ChannelCategory {
  const category = { id: randomUUID(), name, position: categories.size, isBots: false };
  categories.set(category.id, category);
  return category;
}

export const channelHandlers = {
  serverChannels: ({ house, user, path }) =>
    [...serverFor(house, user, path.serverId).channels.values()].sort(byPosition),

  serverCategories: ({ house, user, path }) =>
    [...serverFor(house, user, path.serverId).categories.values()].sort(byPosition),
} satisfies Handlers<typeof channelEndpoints>;
