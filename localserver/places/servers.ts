/*
 * Creates, changes, lists and deletes servers, and lets people join them by invite. A server lives
 * in one StoredServer object in the database, and what is sent out is built from it for each
 * request, because the role shown depends on the person. Joining goes through addMember and then
 * sends the newcomer what they can now see. Deleting goes through removeServer, which also clears
 * what other collections hold about the server. Changes are stored first and announced through the
 * hub afterwards.
 */
import { randomUUID } from 'node:crypto';
import type { Server, ServerMember, serverEndpoints } from '#contract/places/servers.ts';
import { color, filled, optional, record, text } from '#rules/checks.ts';
import { ownUpload, Refusal } from '../checks.ts';
import type { Database } from '../database.ts';
import { findOpenInvite, makeInvite } from '../installation/record/invites.ts';
import { announceJoin } from '../messages/post.ts';
import { markRead } from '../messages/readMarks.ts';
import type { Account } from '../people/accounts.ts';
import { getAccount, toPublicUser } from '../people/directory.ts';
import type { Handlers } from '../web/handlers.ts';
import { addChannel, removeChannel } from './channels.ts';
import { sendGainedAccess } from './lostAccess.ts';
import { getPermissions, getRoles, getServerFor, getServerToChange } from './membership.ts';
import { addRole, toPublicRole } from './roles.ts';
import type { StoredServer } from './stored.ts';

/**
 * The owner is shown as Owner whatever roles they hold. Others get the name of the first role that
 * getRoles returns, or Member if there is none.
 */
function roleName(server: StoredServer, userId: string): string {
  return server.info.ownerId === userId ? 'Owner' : (getRoles(server, userId)[0]?.name ?? 'Member');
}

/**
 * The role belongs to the person asking, not to the server, so it is added here and not kept in
 * the stored info.
 */
function toServer(user: Account, server: StoredServer): Server {
  return { ...server.info, role: roleName(server, user.id) };
}

function toServerMember(database: Database, server: StoredServer, userId: string): ServerMember {
  const account = getAccount(database, userId);
  return {
    ...toPublicUser(account),
    roles: getRoles(server, userId).map(role => toPublicRole(server, role)),
    role: roleName(server, userId),
    isOwner: server.info.ownerId === userId,
    permissions: getPermissions(server, userId),
    characterAppearance: account.character,
  };
}

type NewServer = { readonly name: string; readonly iconColor: string; readonly ownerId: string };

/** Creates a server whose only member is its owner. */
export function addServer({ servers }: Database, { name, iconColor, ownerId }: NewServer): StoredServer {
  // The owner starts with an empty set of roles. The default role needs no entry there, as it
  // applies to every member.
  const server: StoredServer = {
    info: { id: randomUUID(), name, iconColor, iconUrl: null, bannerUrl: null, ownerId },
    roles: new Map(),
    members: new Map([[ownerId, { roleIds: new Set() }]]),
    channels: new Map(),
    categories: new Map(),
    createdAt: new Date().toISOString(),
    bans: new Map(),
    auditLog: [],
    stickers: new Map(),
    sounds: new Map(),
  };
  // This has to be the first role added: addRole makes a role the default, at position 0, only
  // while the server has none.
  addRole(server, { name: 'Member' });
  servers.set(server.info.id, server);
  return server;
}

/** Messages and entries from before someone joined don't count as unread for them. */
export function addMember(database: Database, server: StoredServer, account: Account) {
  // This replaces an existing entry, so calling it for someone who is already a member would take
  // away their roles. joinServer checks for that first.
  server.members.set(account.id, { roleIds: new Set() });
  for (const channelId of server.channels.keys()) markRead(database, account, channelId, 0);
}

export function removeServer(database: Database, server: StoredServer) {
  const { info, members, channels } = server;
  // Channels go one by one through removeChannel, so each gets the same cleanup as a channel
  // deleted on its own. Removing Map entries while looping over them is allowed in JavaScript.
  for (const channelId of channels.keys()) removeChannel(database, server, channelId);
  for (const { id, serverId } of database.events.values())
    if (serverId === info.id) database.events.delete(id);
  // Invites are marked as revoked but stay in the record.
  for (const invite of database.installation.invites.values())
    if (invite.serverId === info.id) invite.isRevoked = true;
  database.servers.delete(info.id);
  // The server is already gone from the database, so people who reload their list now no longer
  // get it. The members map itself was not emptied and still tells whom to notify.
  database.hub.sendToPeople(members.keys(), 'ServersChanged');
}

const nameCheck = filled(64, 'Give the server a name.');

export const serverHandlers = {
  servers: ({ database, user }) =>
    [...database.servers.values()]
      .filter(server => server.members.has(user.id))
      .map(server => toServer(user, server)),

  createServer({ database, user, body }) {
    const given = body(record({ name: nameCheck, iconColor: color }));
    const server = addServer(database, { ...given, ownerId: user.id });
    // A new server starts with one text and one voice channel. Only the owner is notified, being
    // the only member.
    addChannel(server, { name: 'general', type: 'Text' });
    addChannel(server, { name: 'Lounge', type: 'Voice' });
    database.hub.sendToPeople([user.id], 'ServersChanged');
    return toServer(user, server);
  },

  updateServer({ database, user, path, body }) {
    const server = getServerToChange(database, user, path.serverId, 'ManageServer');
    const changes = body(
      record({
        name: optional(nameCheck),
        iconColor: optional(color),
        iconUrl: optional(ownUpload),
        bannerUrl: optional(ownUpload),
      }),
    );
    // An image left out of the request keeps its current value, while an empty one is stored as
    // null. Both results are set after the other changes so that they win.
    const { iconUrl = server.info.iconUrl, bannerUrl = server.info.bannerUrl } = changes;
    server.info = { ...server.info, ...changes, iconUrl: iconUrl || null, bannerUrl: bannerUrl || null };
    database.hub.sendToPeople(server.members.keys(), 'ServersChanged');
    return toServer(user, server);
  },

  deleteServer({ database, user, path }) {
    const server = getServerFor(database, user, path.serverId);
    // This compares the owner's id instead of asking for a permission, so even a member with
    // ManageServer is refused.
    if (server.info.ownerId !== user.id) throw new Refusal(403, 'Only the owner can delete this server.');
    removeServer(database, server);
  },

  joinServer({ database, user, body }) {
    const invite = findOpenInvite(database, body(record({ code: text() })).code);
    // Only an existing invite without a server matches null. An unknown code gives undefined here
    // and gets the 404 below.
    if (invite?.serverId === null)
      throw new Refusal(400, "That's a Quorvel sign-up code. Ask for an invite to the server instead.");
    const server = database.servers.get(invite?.serverId ?? '');
    if (!invite || !server) throw new Refusal(404, "That invite code isn't valid.");
    if (server.bans.has(user.id)) throw new Refusal(403, "You're banned from this server.");
    // Someone who is already a member just gets the server back: the invite isn't marked as used,
    // nothing is announced and their roles stay.
    if (!server.members.has(user.id)) {
      invite.usedById = user.id;
      addMember(database, server, user);
      announceJoin(database, server, user);
      // What a person can see depends on their membership, so this must come after addMember.
      sendGainedAccess(database, [user.id]);
      database.hub.sendToPeople([user.id], 'ServersChanged');
      database.hub.sendToPeople(server.members.keys(), 'MembersChanged');
    }
    return toServer(user, server);
  },

  createServerInvite({ database, user, path }) {
    // Called only for its check. The server it returns isn't needed.
    getServerToChange(database, user, path.serverId, 'CreateInvite');
    return { code: makeInvite(database, user, path.serverId) };
  },

  // The code is made without a server id, unlike the one above. joinServer refuses codes whose
  // serverId is null.
  createInvite: ({ database, user }) => ({ code: makeInvite(database, user) }),

  serverMembers({ database, user, path }) {
    const server = getServerFor(database, user, path.serverId);
    return [...server.members.keys()].map(userId => toServerMember(database, server, userId));
  },
} satisfies Handlers<typeof serverEndpoints>;
