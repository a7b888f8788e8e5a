import { randomUUID } from 'node:crypto';
import { permissionMask } from '../../client/core/tables/permissions.ts';
import { DEFAULT_MEMBER_PERMISSIONS } from '../../client/core/tables/roleTemplates.ts';
import type { roleEndpoints, ServerRole } from '../../contract/places/roles.ts';
import { flag, list, number, optional, orNull, Refusal, record, text } from '../checks.ts';
import type { Account, House, Member, StoredRole, StoredServer } from '../house.ts';
import type { Handlers } from '../web/handlers.ts';
import { permissionsOf, rolesOf, serverFor, serverToChange } from './membership.ts';

/** Adds a role above the others. The first one of a server is the role that every member has. */
export function addRole(
  { roles }: StoredServer,
  given: Partial<StoredRole> & { readonly name: string },
): StoredRole {
  const role: StoredRole = {
    id: randomUUID(),
    color: null,
    position: roles.size,
    isDefault: roles.size === 0,
    hoist: false,
    mentionable: false,
    permissions: permissionMask(DEFAULT_MEMBER_PERMISSIONS),
    ...given,
  };
  roles.set(role.id, role);
  return role;
}

export function publicRole({ members }: StoredServer, role: StoredRole): ServerRole {
  const holders = [...members.values()].filter(({ roleIds }) => role.isDefault || roleIds.has(role.id));
  return { ...role, memberCount: holders.length };
}

type RolePath = { readonly serverId: string; readonly roleId: string };

/** A role that the person may change: one below their own highest. The owner may change them all. */
function roleToChange(house: House, user: Account, { serverId, roleId }: RolePath) {
  const server = serverToChange(house, user, serverId, 'ManageRoles');
  const role = server.roles.get(roleId);
  if (!role) throw new Refusal(404, 'That role does not exist.');
  const highest = rolesOf(server, user.id)[0]?.position ?? 0;
  if (server.info.ownerId !== user.id && role.position >= highest) {
    throw new Refusal(403, 'That role is not below yours.');
  }
  return { server, role };
}

function memberOf({ members }: StoredServer, userId: string): Member {
  const member = members.get(userId);
  if (!member) throw new Refusal(404, 'That person is not a member.');
  return member;
}

function tellRolesChanged({ hub }: House, { members }: StoredServer) {
  hub.tellPeople(members.keys(), 'RolesChanged');
}

export const roleHandlers = {
  myServerPermissions: ({ house, user, path }) => ({
    permissions: permissionsOf(serverFor(house, user, path.serverId), user.id),
  }),

  serverRoles({ house, user, path }) {
    const server = serverFor(house, user, path.serverId);
    return [...server.roles.values()].map(role => publicRole(server, role));
  },

  createRole({ house, user, path, body }) {
    const server = serverToChange(house, user, path.serverId, 'ManageRoles');
    const given = body(record({ name: text(64), color: orNull(text(32)), permissions: number }));
    const role = addRole(server, given);
    tellRolesChanged(house, server);
    return publicRole(server, role);
  },

  updateRole({ house, user, path, body }) {
    const { server, role } = roleToChange(house, user, path);
    const changes = body(
      record({
        name: optional(text(64)),
        color: optional(orNull(text(32))),
        permissions: optional(number),
        hoist: optional(flag),
        mentionable: optional(flag),
      }),
    );
    const { permissions = role.permissions } = changes;
    server.roles.set(role.id, { ...role, ...(role.isDefault ? { permissions } : changes) });
    tellRolesChanged(house, server);
  },

  deleteRole({ house, user, path }) {
    const { server, role } = roleToChange(house, user, path);
    if (role.isDefault) throw new Refusal(400, 'Every member has this role.');
    server.roles.delete(role.id);
    for (const { roleIds } of server.members.values()) roleIds.delete(role.id);
    tellRolesChanged(house, server);
  },

  /** The first one is the highest. The role that everyone has stays the lowest. */
  reorderRoles({ house, user, path, body }) {
    const server = serverToChange(house, user, path.serverId, 'ManageRoles');
    const { order } = body(record({ order: list(text()) }));
    for (const [index, id] of order.entries()) {
      const role = server.roles.get(id);
      if (role && !role.isDefault) server.roles.set(id, { ...role, position: order.length - index });
    }
    tellRolesChanged(house, server);
  },

  assignRole({ house, user, path }) {
    const { server, role } = roleToChange(house, user, path);
    memberOf(server, path.userId).roleIds.add(role.id);
    tellRolesChanged(house, server);
  },

  unassignRole({ house, user, path }) {
    const { server, role } = roleToChange(house, user, path);
    memberOf(server, path.userId).roleIds.delete(role.id);
    tellRolesChanged(house, server);
  },
} satisfies Handlers<typeof roleEndpoints>;
