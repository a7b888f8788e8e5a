import { Permission, type PermissionBits, type PermissionName } from '#contract/places/roles.ts';
import type { Channel } from '#contract/places/servers.ts';
import { hasPermission, hasPermissionBit, permissionMask } from '#rules/permissions.ts';
import { Refusal } from '../checks.ts';
import type { Database } from '../database.ts';
import type { Account } from '../people/accounts.ts';
import type { Member, StoredRole, StoredServer } from './stored.ts';

export function getMember({ members }: StoredServer, userId: string): Member {
  const member = members.get(userId);
  if (!member) throw new Refusal(404, "That person isn't a member.");
  return member;
}

/** Returns the member's roles, highest first. The default role comes last. */
export function getRoles({ roles, members }: StoredServer, userId: string): StoredRole[] {
  const member = members.get(userId);
  if (!member) return [];
  return [...roles.values()]
    .filter(role => role.isDefault || member.roleIds.has(role.id))
    .sort((one, other) => other.position - one.position);
}

/**
 * Returns the position of the member's highest role. People can only manage roles below this one, and members whose
 * highest role is below it.
 */
export function getRank(server: StoredServer, userId: string): number {
  if (server.info.ownerId === userId) return Number.POSITIVE_INFINITY;
  return getRoles(server, userId)[0]?.position ?? 0;
}

const WITHHELD_IN_TIMEOUT: readonly number[] = [
  Permission.SendMessages,
  Permission.SendMessagesInThreads,
  Permission.AddReactions,
  Permission.Speak,
  Permission.UseSoundboard,
];

/** Returns everything that the member's roles allow, except for what a timeout takes away. Owners can do everything. */
export function getPermissions(server: StoredServer, userId: string): PermissionBits {
  if (server.info.ownerId === userId) return permissionMask([Permission.Administrator]);
  const roles = getRoles(server, userId);
  const withheld = (server.members.get(userId)?.timeoutUntil ?? 0) > Date.now() ? WITHHELD_IN_TIMEOUT : [];
  return permissionMask(
    Object.values(Permission).filter(
      bit => !withheld.includes(bit) && roles.some(role => hasPermissionBit(role.permissions, bit)),
    ),
  );
}

export function isAllowed(server: StoredServer, userId: string, permission: PermissionName): boolean {
  return hasPermission(getPermissions(server, userId), Permission[permission]);
}

export function requirePermission(server: StoredServer, user: Account, permission: PermissionName) {
  if (isAllowed(server, user.id, permission)) return;
  const minutes = Math.ceil(((server.members.get(user.id)?.timeoutUntil ?? 0) - Date.now()) / 60_000);
  const isWithheld = minutes > 0 && WITHHELD_IN_TIMEOUT.includes(Permission[permission]);
  throw new Refusal(
    403,
    isWithheld
      ? `You're timed out for another ${minutes === 1 ? 'minute' : `${minutes} minutes`}.`
      : "You don't have permission to do this.",
  );
}

/** Returns the server if the person is a member. */
export function getServerFor({ servers }: Database, user: Account, serverId: string): StoredServer {
  const server = servers.get(serverId);
  if (!server) throw new Refusal(404, 'That server does not exist.');
  if (!server.members.has(user.id)) throw new Refusal(403, "You're not a member of this server.");
  return server;
}

/** Returns the server if the person is a member and has this permission. */
export function getServerToChange(
  database: Database,
  account: Account,
  serverId: string,
  permission: PermissionName,
): StoredServer {
  const server = getServerFor(database, account, serverId);
  requirePermission(server, account, permission);
  return server;
}

/** Returns the members who can see the server's channels. Only they get events from there. */
export const getViewers = (server: StoredServer): string[] =>
  [...server.members.keys()].filter(id => isAllowed(server, id, 'ViewChannels'));

/** Returns the ids of the server's channels, or none if this person can't see them. */
export function getVisibleChannelIds(server: StoredServer, userId: string): string[] {
  return isAllowed(server, userId, 'ViewChannels') ? [...server.channels.keys()] : [];
}

export type ChannelAccess = { readonly server: StoredServer; readonly channel: Channel };

export function findChannel({ servers }: Database, channelId: string): ChannelAccess | undefined {
  for (const server of servers.values()) {
    const channel = server.channels.get(channelId);
    if (channel) return { server, channel };
  }
  return undefined;
}

/** Returns the channel if the person can see it and has this permission. */
export function getChannelFor(
  database: Database,
  account: Account,
  channelId: string,
  permission?: PermissionName,
): ChannelAccess {
  const place = findChannel(database, channelId);
  if (!place) throw new Refusal(404, 'That channel does not exist.');
  getServerFor(database, account, place.server.info.id);
  requirePermission(place.server, account, 'ViewChannels');
  if (permission) requirePermission(place.server, account, permission);
  return place;
}
