import { randomUUID } from 'node:crypto';
import type { moderationEndpoints } from '../../contract/places/roles.ts';
import { number, optional, Refusal, record, text } from '../checks.ts';
import type { Account, House, StoredServer } from '../house.ts';
import { accountById } from '../people/directory.ts';
import type { Handlers } from '../web/handlers.ts';
import { tellChannelsChanged } from './channels.ts';
import { may, serverToChange } from './membership.ts';

export function noteModeration(
  { auditLog }: StoredServer,
  { profile }: Account,
  action: string,
  target: string | null = null,
  detail: string | null = null,
) {
  const createdAt = new Date().toISOString();
  auditLog.unshift({ id: randomUUID(), actor: profile.displayName, action, target, detail, createdAt });
}

function removeMember(house: House, server: StoredServer, userId: string) {
  if (server.info.ownerId === userId) throw new Refusal(403, 'The owner cannot be removed.');
  server.members.delete(userId);
  for (const connection of house.hub.connections) {
    if (connection.userId !== userId) continue;
    for (const channelId of server.channels.keys()) connection.joinedChannels.delete(channelId);
  }
  house.hub.tellPeople([userId], 'ServersChanged');
  house.hub.tellPeople(server.members.keys(), 'MembersChanged');
}

export const moderationHandlers = {
  /** The request names no server, so there must be only one that it can mean. */
  kick({ house, user, path }) {
    const possible = [...house.servers.values()].filter(
      server => server.members.has(path.userId) && may(server, user.id, 'KickMembers'),
    );
    const [server] = possible;
    if (!server) throw new Refusal(403, 'You may not remove this person.');
    if (possible.length > 1) throw new Refusal(409, 'This person is in several of your servers.');
    removeMember(house, server, path.userId);
  },

  timeoutMember({ house, user, path, body }) {
    const server = serverToChange(house, user, path.serverId, 'TimeoutMembers');
    const { minutes } = body(record({ minutes: number }));
    const member = server.members.get(path.userId);
    if (!member) throw new Refusal(404, 'That person is not a member.');
    member.timeoutUntil = Date.now() + minutes * 60_000;
    const { displayName } = accountById(house, path.userId).profile;
    noteModeration(
      server,
      user,
      minutes ? 'timeout' : 'timeout_clear',
      displayName,
      minutes ? `${minutes} min` : null,
    );
    house.hub.tellPeople(server.members.keys(), 'RolesChanged');
  },

  banMember({ house, user, path, body }) {
    const server = serverToChange(house, user, path.serverId, 'BanMembers');
    const { reason } = body(record({ reason: optional(text(300)) }));
    removeMember(house, server, path.userId);
    server.bans.set(path.userId, reason ?? null);
    noteModeration(server, user, 'ban', accountById(house, path.userId).profile.displayName, reason);
  },

  unbanMember({ house, user, path }) {
    const server = serverToChange(house, user, path.serverId, 'BanMembers');
    server.bans.delete(path.userId);
    noteModeration(server, user, 'unban', accountById(house, path.userId).profile.displayName);
  },

  bans({ house, user, path }) {
    const { bans } = serverToChange(house, user, path.serverId, 'BanMembers');
    return [...bans].map(([userId, reason]) => {
      return { userId, name: accountById(house, userId).profile.displayName, reason };
    });
  },

  setSlowmode({ house, user, path, body }) {
    const server = serverToChange(house, user, path.serverId, 'ManageChannels');
    const channel = server.channels.get(path.channelId);
    if (!channel) throw new Refusal(404, 'That channel does not exist.');
    const slowmodeSeconds = body(record({ seconds: number })).seconds;
    server.channels.set(channel.id, { ...channel, slowmodeSeconds });
    noteModeration(server, user, 'slowmode', `#${channel.name}`, `${slowmodeSeconds} s`);
    tellChannelsChanged(house, server);
  },

  auditLog: ({ house, user, path }) => serverToChange(house, user, path.serverId, 'ViewAuditLog').auditLog,
} satisfies Handlers<typeof moderationEndpoints>;
