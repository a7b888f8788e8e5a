/*
 * Carries out what moderators do to members and channels, and lets them read the bans and the
 * audit log. Each action first settles whether the person may do it, by permission and, for
 * removals, bans and timeouts, also by rank. It then changes the stored server and logs the
 * action. Where someone loses rights, `endLostAccess` has to run after the change, because it
 * works out the permissions anew.
 */
import type { moderationEndpoints, PermissionName } from '#contract/places/roles.ts';
import { count, optional, record, text } from '#rules/checks.ts';
import { minutesAhead, Refusal } from '../checks.ts';
import type { Database } from '../database.ts';
import type { Account } from '../people/accounts.ts';
import { getAccount } from '../people/directory.ts';
import { endAllSessions } from '../people/tokens.ts';
import type { Handlers } from '../web/handlers.ts';
import { logModeration } from './auditLog.ts';
import { changeChannel, sendChannelsChanged } from './channels.ts';
import { removeInterest } from './events.ts';
import { endLostAccess } from './lostAccess.ts';
import { getMember, getRank, getServerToChange, isAllowed } from './membership.ts';
import type { StoredServer } from './stored.ts';

/**
 * Shared by kicks and bans. The membership has to go first: without it the person has no roles, so
 * `endLostAccess` finds no permissions and takes them out of channels and voice. The later
 * messages to members then no longer include them, which is why they are sent 'ServersChanged'
 * separately.
 */
function removeMember(database: Database, server: StoredServer, userId: string) {
  server.members.delete(userId);
  endLostAccess(database, server);
  removeInterest(database, server, userId);
  database.hub.sendToPeople([userId], 'ServersChanged');
  database.hub.sendToPeople(server.members.keys(), 'MembersChanged');
}

type MemberPath = { readonly serverId: string; readonly userId: string };

/** Returns the server if the person has this permission and a higher role than the other person. */
function getServerToModerate(
  database: Database,
  user: Account,
  path: MemberPath,
  permission: PermissionName,
) {
  const server = getServerToChange(database, user, path.serverId, permission);
  // An equal rank is refused too, so with the highest role at position 3 you can act on someone at
  // 2 but not at 3. This also stops people from acting on themselves, and anyone from acting on
  // the owner, whose rank is infinite.
  if (getRank(server, path.userId) >= getRank(server, user.id)) {
    throw new Refusal(403, 'You can only do that to people with a lower role than yours.');
  }
  return server;
}

export const moderationHandlers = {
  /** Older clients don't send a server. Then the person is removed from every server where the moderator can do that. */
  kick({ database, user, path, query }) {
    // Applies the same rules as `getServerToModerate`, but leaves out servers that don't meet them
    // instead of refusing. Only an empty result is refused.
    const servers = [...database.servers.values()].filter(
      server =>
        (query.serverId === undefined || server.info.id === query.serverId) &&
        server.members.has(path.userId) &&
        isAllowed(server, user.id, 'KickMembers') &&
        getRank(server, path.userId) < getRank(server, user.id),
    );
    if (servers.length === 0) throw new Refusal(403, "You don't have permission to remove this person.");
    const { displayName } = getAccount(database, path.userId).profile;
    for (const server of servers) {
      removeMember(database, server, path.userId);
      logModeration(server, user, 'removed', displayName);
    }
    endAllSessions(database, path.userId);
  },

  timeoutMember({ database, user, path, body }) {
    const server = getServerToModerate(database, user, path, 'TimeoutMembers');
    const { minutes } = body(record({ minutes: minutesAhead }));
    // Not a 403, because clients would say that the moderator doesn't have permission.
    if (minutes > 0 && isAllowed(server, path.userId, 'Administrator'))
      throw new Refusal(409, "Administrators can't be timed out. Remove their administrator role first.");
    // Zero minutes lifts a timeout: the end is then the current moment, and `getPermissions` only
    // withholds rights while the end is still ahead. Someone who isn't a member ranks 0 and may
    // get past the rank check, so `getMember` refuses them here.
    getMember(server, path.userId).timeoutUntil = Date.now() + minutes * 60_000;
    // A timeout withholds 'Speak' but not 'Connect', so someone in a voice channel is muted and
    // not removed.
    endLostAccess(database, server);
    const { displayName } = getAccount(database, path.userId).profile;
    logModeration(
      server,
      user,
      minutes ? 'timeout' : 'timeout_clear',
      displayName,
      minutes ? `${minutes} min` : null,
    );
    database.hub.sendToPeople(server.members.keys(), 'RolesChanged');
  },

  banMember({ database, user, path, body }) {
    const server = getServerToModerate(database, user, path, 'BanMembers');
    const { reason } = body(record({ reason: optional(text(300)) }));
    const { id, profile } = getAccount(database, path.userId);
    // The ban is kept apart from the membership, so it remains when `removeMember` deletes the
    // member. A missing reason is stored as null.
    server.bans.set(id, reason ?? null);
    removeMember(database, server, id);
    logModeration(server, user, 'ban', profile.displayName, reason);
  },

  unbanMember({ database, user, path }) {
    // Needs only the permission, with no comparison of ranks. Lifting the ban doesn't make the
    // person a member again.
    const server = getServerToChange(database, user, path.serverId, 'BanMembers');
    server.bans.delete(path.userId);
    logModeration(server, user, 'unban', getAccount(database, path.userId).profile.displayName);
  },

  bans({ database, user, path }) {
    const { bans } = getServerToChange(database, user, path.serverId, 'BanMembers');
    return [...bans].map(([userId, reason]) => {
      return { userId, name: getAccount(database, userId).profile.displayName, reason };
    });
  },

  setSlowmode({ database, user, path, body }) {
    const server = getServerToChange(database, user, path.serverId, 'ManageChannels');
    const slowmodeSeconds = body(record({ seconds: count })).seconds;
    // The change returns the channel, whose name goes into the log. Members are told last, when
    // the new value is in place.
    const { name } = changeChannel(server, path.channelId, { slowmodeSeconds });
    logModeration(server, user, 'slowmode', `#${name}`, `${slowmodeSeconds} s`);
    sendChannelsChanged(database, server);
  },

  // `getServerToChange` changes nothing itself. Here it only makes sure that the reader is a
  // member with the right permission.
  auditLog: ({ database, user, path }) =>
    getServerToChange(database, user, path.serverId, 'ViewAuditLog').auditLog,
} satisfies Handlers<typeof moderationEndpoints>;
