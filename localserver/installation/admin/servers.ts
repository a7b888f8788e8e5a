/*
 * Lets an admin search servers, look into one, hand it to another owner or delete it. Requests for
 * a single server start with `findServer`, which refuses when it no longer exists. Transfer and
 * deletion finish all their checks before changing anything, and log the result last. Looking into
 * a server is logged too, while listing them isn't.
 */
import type { adminEndpoints } from '#contract/installation/admin.ts';
import { record, text } from '#rules/checks.ts';
import { createTextFilter } from '#rules/text/foldText.ts';
import { Refusal } from '../../checks.ts';
import type { Database } from '../../database.ts';
import { getMessages } from '../../messages/store.ts';
import { getAccount } from '../../people/directory.ts';
import { removeServer } from '../../places/servers.ts';
import type { StoredServer } from '../../places/stored.ts';
import type { Handlers } from '../../web/handlers.ts';
import { logEvent } from '../record/auditLog.ts';
import { DAY_MS } from '../record/days.ts';
import { getInviteState } from '../record/invites.ts';
import { getUserName, toAdminPerson } from './people.ts';

function findServer({ servers }: Database, id: string): StoredServer {
  const server = servers.get(id);
  if (!server) throw new Refusal(409, 'That server was deleted.');
  return server;
}

/**
 * Expects `getMessages` to return each channel's messages from oldest to newest; both results
 * depend on that order.
 */
function summarizeMessages(database: Database, { channels }: StoredServer) {
  const weekAgo = new Date(Date.now() - 7 * DAY_MS).toISOString();
  const lists = [...channels.keys()].map(id => getMessages(database, id));
  // Takes the last message of each channel, and an empty channel adds nothing. ISO times sort as
  // text, so the last one is the newest in the whole server, or null if there are no messages.
  const times = lists.flatMap(list => list.at(-1)?.createdAt ?? []).sort();
  // The messages after the last one older than a week are counted. With 10 messages of which index
  // 6 is the last old one, that is 10 - 1 - 6 = 3. If none is old the index is -1 and all 10
  // count, and an empty channel gives 0.
  return {
    messagesThisWeek: lists.reduce(
      (sum, list) => sum + list.length - 1 - list.findLastIndex(({ createdAt }) => createdAt < weekAgo),
      0,
    ),
    lastMessageAt: times.at(-1) ?? null,
  };
}

export const adminServerHandlers = {
  adminServers({ database, query: { search = '' } }) {
    const finds = createTextFilter(search);
    // The search looks at server names only, and the result isn't divided into pages.
    const found = [...database.servers.values()].filter(({ info }) => finds(info.name));
    return {
      servers: found.map(server => ({
        id: server.info.id,
        name: server.info.name,
        iconUrl: server.info.iconUrl,
        owner: getUserName(database, server.info.ownerId),
        ownerDisabled: database.accounts.get(server.info.ownerId)?.isDisabled ?? false,
        members: server.members.size,
        channels: server.channels.size,
        ...summarizeMessages(database, server),
        createdAt: server.createdAt,
      })),
    };
  },

  adminServer({ database, user, client, path }) {
    const { info, createdAt, channels, bans, members } = findServer(database, path.serverId);
    logEvent(database, 'admin.view_server', { actor: user, detail: info.name, client });
    return {
      id: info.id,
      name: info.name,
      iconUrl: info.iconUrl,
      createdAt,
      channels: channels.size,
      activeInvites: [...database.installation.invites.values()].filter(
        invite => invite.serverId === info.id && getInviteState(invite) === 'active',
      ).length,
      bans: bans.size,
      members: [...members.keys()].map(id => {
        const account = getAccount(database, id);
        return { ...toAdminPerson(account), owner: id === info.ownerId, disabled: account.isDisabled };
      }),
    };
  },

  adminTransferServer({ database, user, client, path, body }) {
    const server = findServer(database, path.serverId);
    const target = getAccount(database, body(record({ newOwnerId: text() })).newOwnerId);
    // The new owner must already be a member, since the transfer changes only `ownerId` and adds
    // nobody to `members`.
    if (!server.members.has(target.id)) throw new Refusal(409, "That person isn't a member.");
    if (target.profile.isBot) throw new Refusal(409, "A bot can't own a server.");
    if (target.isDisabled) throw new Refusal(409, 'That account is disabled.');
    // `info` is replaced by a new object, so code that kept the earlier one still sees the
    // previous owner. The events below come after this, so that people who reload find the new
    // owner.
    server.info = { ...server.info, ownerId: target.id };
    // `members.keys()` is called anew for each event because an iterator can be used up only once;
    // sharing one could leave the later events without receivers.
    for (const event of ['ServersChanged', 'MembersChanged', 'RolesChanged'] as const)
      database.hub.sendToPeople(server.members.keys(), event);
    logEvent(database, 'admin.server_transferred', {
      actor: user,
      target,
      detail: server.info.name,
      client,
    });
  },

  adminDeleteServer({ database, user, client, path, body }) {
    const server = findServer(database, path.serverId);
    // Kept before the removal, because both the confirmation and the log entry need it.
    const { name } = server.info;
    // The name must match exactly, including upper and lower case, and a mismatch leaves the
    // server untouched.
    if (body(record({ confirmName: text() })).confirmName !== name)
      throw new Refusal(400, "That isn't the name of the server.");
    removeServer(database, server);
    logEvent(database, 'admin.server_deleted', { actor: user, detail: name, client });
  },
} satisfies Partial<Handlers<typeof adminEndpoints>>;
