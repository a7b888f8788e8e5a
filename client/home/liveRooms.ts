import type { Channel, Server } from '#contract/places/servers.ts';

/** A voice channel with somebody in it. */
export type LiveRoom = {
  readonly channel: Channel;
  readonly server: Server;
  readonly userIds: readonly string[];
  /** How many of them are in its 3D room. */
  readonly in3d: number;
};

/** Every occupied voice channel of the given servers, the busiest first. */
export function occupiedVoiceChannels(
  presenceByChannel: Readonly<Record<string, readonly string[]>>,
  channelsByServer: ReadonlyMap<string, readonly Channel[]>,
  servers: readonly Server[],
  loungeByChannel: Readonly<Record<string, ReadonlySet<string>>> = {},
): LiveRoom[] {
  const rooms = servers.flatMap(server =>
    (channelsByServer.get(server.id) ?? [])
      .filter(channel => channel.type === 'Voice')
      .map(channel => ({
        channel,
        server,
        userIds: presenceByChannel[channel.id] ?? [],
        in3d: loungeByChannel[channel.id]?.size ?? 0,
      })),
  );
  return rooms
    .filter(room => room.userIds.length > 0)
    .sort((a, b) => b.userIds.length - a.userIds.length || a.channel.name.localeCompare(b.channel.name));
}
