import type { moderationEndpoints, PermissionName } from '#contract/places/roles.ts';
import { number, optional, Refusal, record, text } from '../checks.ts';
import type { Account, House, StoredServer } from '../house.ts';
import { accountById } from '../people/directory.ts';
import { endAllSessions } from '../people/tokens.ts';
import type { Handlers } from '../web/handlers.ts';
import { noteModeration } from './auditLog.ts';
import { changeChannel, tellChannelsChanged } from './channels.ts';
import { endLostAccess } from './lostAccess.ts';
import { may, memberOf, rankOf, serverToChange } from './membership.ts';

function removeMember(house: House, server: StoredServer, userId: string) {
  server.members.delete(userId);
  endLostAccess(house, server);
  house.hub.tellPeople([userId], 'ServersChanged');
  house.hub.tellPeople(server.members.keys(), 'MembersChanged');
}

type MemberPath = { readonly serverId: string; readonly userId: string };

/** The server, for members who may do this there, and to that person. */
function serverToModerate(house: House, user: Account, path: MemberPath, permission: PermissionName) {
  const server = serverToChange(house, user, path.serverId, permission);
  if (rankOf(server, path.userId) >= rankOf(server, user.id)) {
    throw new Refusal(403, 'That person does not stand below you.');
  }
  return server;
}

export const moderationHandlers = {
  /** The request names no server, so the person leaves every one where the other may remove them, and is signed out. */
  kick({ house, user, path }) {
    const servers = [...house.servers.values()].filter(
      server =>
        server.members.has(path.userId) &&
        may(server, user.id, 'KickMembers') &&
        rankOf(server, path.userId) < rankOf(server, user.id),
    );
    if (servers.length === 0) throw new Refusal(403, 'You may not remove this person.');
    const { displayName } = accountById(house, path.userId).profile;
    for (const server of servers) {
      removeMember(house, server, path.userId);
      noteModeration(server, user, 'removed', displayName);
    }
    endAllSessions(house, path.userId);
  },

  timeoutMember({ house, user, path, body }) {
    const server = serverToModerate(house, user, path, 'TimeoutMembers');
    const { minutes } = body(record({ minutes: number }));
    memberOf(server, path.userId).timeoutUntil = Date.now() + minutes * 60_000;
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
    const server = serverToModerate(house, user, path, 'BanMembers');
    const { reason } = body(record({ reason: optional(text(300)) }));
    const { id, profile } = accountById(house, path.userId);
    server.bans.set(id, reason ?? null);
    removeMember(house, server, id);
    noteModeration(server, user, 'ban', profile.displayName, reason);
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
    const slowmodeSeconds = body(record({ seconds: number })).seconds;
    const { name } = changeChannel(server, path.channelId, { slowmodeSeconds });
    noteModeration(server, user, 'slowmode', `#${name}`, `${slowmodeSeconds} s`);
    tellChannelsChanged(house, server);
  },

  auditLog: ({ house, user, path }) => serverToChange(house, user, path.serverId, 'ViewAuditLog').auditLog,
} satisfies Handlers<typeof moderationEndpoints>;
