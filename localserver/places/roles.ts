/*
 * Keeps the roles of a server and answers requests to list, create, change, reorder, delete and
 * assign them. Positions rank the roles: the default role sits at 0 and higher numbers stand above
 * it. Handlers that change something first check the person's rank or permissions, then edit the
 * stored maps, and end with applyRoleChanges, which brings everyone's access in line with the new
 * state. Member counts are not stored but worked out whenever a role is sent out.
 */
import { randomUUID } from 'node:crypto';
import {
  Permission,
  type PermissionBits,
  type roleEndpoints,
  type ServerRole,
} from '#contract/places/roles.ts';
import { color, filled, flag, list, number, optional, orNull, record, text } from '#rules/checks.ts';
import { hasPermission, hasPermissionBit, permissionMask } from '#rules/permissions.ts';
import { DEFAULT_MEMBER_PERMISSIONS } from '#rules/roleTemplates.ts';
import { Refusal } from '../checks.ts';
import type { Database } from '../database.ts';
import type { Account } from '../people/accounts.ts';
import type { Handlers } from '../web/handlers.ts';
import { endLostAccess, sendGainedAccess } from './lostAccess.ts';
import { getMember, getPermissions, getRank, getServerFor, getServerToChange } from './membership.ts';
import type { StoredRole, StoredServer } from './stored.ts';

/**
 * Adds a role below the others. The first role of a server is its default role: every member has
 * it, and it stays the lowest.
 */
export function addRole(
  { roles }: StoredServer,
  given: Partial<StoredRole> & { readonly name: string },
): StoredRole {
  // Frees position 1 for the new role. With the default role at 0, one role at 1 and another at 2,
  // those two move to 2 and 3, and the new role takes 1.
  for (const role of roles.values()) {
    if (!role.isDefault) roles.set(role.id, { ...role, position: role.position + 1 });
  }
  // The size is read before the role is stored, so only the first role gets position 0 and becomes
  // the default. The given values come last and replace these defaults.
  const role: StoredRole = {
    id: randomUUID(),
    color: null,
    position: roles.size === 0 ? 0 : 1,
    isDefault: roles.size === 0,
    hoist: false,
    mentionable: false,
    permissions: permissionMask(DEFAULT_MEMBER_PERMISSIONS),
    ...given,
  };
  roles.set(role.id, role);
  return role;
}

/**
 * The default role is not listed in anyone's roleIds, so every member counts as a holder. Other
 * roles count only the members who list their id.
 */
export function toPublicRole({ members }: StoredServer, role: StoredRole): ServerRole {
  const holders = [...members.values()].filter(({ roleIds }) => role.isDefault || roleIds.has(role.id));
  return { ...role, memberCount: holders.length };
}

type RolePath = { readonly serverId: string; readonly roleId: string };

/** Returns the role if the person can change it. It must be below their own. */
function getRoleToChange(database: Database, user: Account, { serverId, roleId }: RolePath) {
  const server = getServerToChange(database, user, serverId, 'ManageRoles');
  const role = server.roles.get(roleId);
  if (!role) throw new Refusal(404, 'That role does not exist.');
  // An equal position is refused too: someone of rank 3 can change a role at 2, but not one at 3.
  if (role.position >= getRank(server, user.id))
    throw new Refusal(403, 'You can only change roles below your own.');
  return { server, role };
}

/** People can't give a role permissions that they don't have themselves. The role keeps those it already had. */
function checkGrant(server: StoredServer, user: Account, permissions: PermissionBits, before = 0) {
  const own = getPermissions(server, user.id);
  // Only newly added permissions are checked. If a role has A and B and the person has only A,
  // they can save A and B unchanged or drop B, but can't add it back later. With before left at 0,
  // each permission counts as new.
  const isBeyond = Object.values(Permission).some(
    bit => hasPermissionBit(permissions, bit) && !hasPermissionBit(before, bit) && !hasPermission(own, bit),
  );
  if (isBeyond) throw new Refusal(403, "You can't grant permissions you don't have.");
}

/**
 * Call this after the new state is stored, since access is judged from it. Each step asks for the
 * member ids afresh because an iterator can be used up only once.
 */
function applyRoleChanges(database: Database, server: StoredServer) {
  endLostAccess(database, server);
  sendGainedAccess(database, server.members.keys());
  database.hub.sendToPeople(server.members.keys(), 'RolesChanged');
}

const nameCheck = filled(64, 'Give the role a name.');

export const roleHandlers = {
  myServerPermissions: ({ database, user, path }) => ({
    permissions: getPermissions(getServerFor(database, user, path.serverId), user.id),
  }),

  serverRoles({ database, user, path }) {
    const server = getServerFor(database, user, path.serverId);
    return [...server.roles.values()].map(role => toPublicRole(server, role));
  },

  createRole({ database, user, path, body }) {
    const server = getServerToChange(database, user, path.serverId, 'ManageRoles');
    const given = body(record({ name: nameCheck, color: orNull(color), permissions: number }));
    checkGrant(server, user, given.permissions);
    const role = addRole(server, given);
    applyRoleChanges(database, server);
    return toPublicRole(server, role);
  },

  updateRole({ database, user, path, body }) {
    const { server, role } = getRoleToChange(database, user, path);
    const changes = body(
      record({
        name: optional(nameCheck),
        color: optional(orNull(color)),
        permissions: optional(number),
        hoist: optional(flag),
        mentionable: optional(flag),
      }),
    );
    // When permissions are left out, the current ones stand in for them, so the check below has
    // nothing new to refuse.
    const { permissions = role.permissions } = changes;
    checkGrant(server, user, permissions, role.permissions);
    // The default role takes only new permissions. Its name, color and other settings stay as they
    // are, even if the request includes them.
    server.roles.set(role.id, { ...role, ...(role.isDefault ? { permissions } : changes) });
    applyRoleChanges(database, server);
  },

  deleteRole({ database, user, path }) {
    const { server, role } = getRoleToChange(database, user, path);
    if (role.isDefault) throw new Refusal(400, "This role can't be deleted: every member has it.");
    server.roles.delete(role.id);
    // Members refer to roles by id, so the id has to go from each of them as well, or it would
    // point to a role that no longer exists.
    for (const { roleIds } of server.members.values()) roleIds.delete(role.id);
    applyRoleChanges(database, server);
  },

  /**
   * The first role in the list becomes the highest. Only roles below the person's own can move, and they only swap
   * positions with each other.
   */
  reorderRoles({ database, user, path, body }) {
    const server = getServerToChange(database, user, path.serverId, 'ManageRoles');
    const { order } = body(record({ order: list(text()) }));
    // Unknown ids, the default role and roles at or above the person's rank are dropped from the
    // list. Roles that the request doesn't name keep their positions.
    const moving = order
      .flatMap(id => server.roles.get(id) ?? [])
      .filter(({ isDefault, position }) => !isDefault && position < getRank(server, user.id));
    // The moving roles share out the positions they already hold, highest first. If A, B and C are
    // at 3, 2 and 1 and the order is C, A, B, then C gets 3, A gets 2 and B gets 1.
    const places = moving.map(({ position }) => position).sort((one, other) => other - one);
    for (const [index, role] of moving.entries()) {
      server.roles.set(role.id, { ...role, position: places[index] ?? role.position });
    }
    applyRoleChanges(database, server);
  },

  assignRole({ database, user, path }) {
    const { server, role } = getRoleToChange(database, user, path);
    // Assigning a role hands over all its permissions, so each one is checked, with nothing
    // counted as already held. Taking a role away needs no such check.
    checkGrant(server, user, role.permissions);
    getMember(server, path.userId).roleIds.add(role.id);
    applyRoleChanges(database, server);
  },

  unassignRole({ database, user, path }) {
    const { server, role } = getRoleToChange(database, user, path);
    getMember(server, path.userId).roleIds.delete(role.id);
    applyRoleChanges(database, server);
  },
} satisfies Handlers<typeof roleEndpoints>;
