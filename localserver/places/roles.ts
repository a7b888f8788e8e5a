import { randomUUID } from 'node:crypto';
import { permissionMask } from '../../client/core/tables/permissions.ts';
import { DEFAULT_MEMBER_PERMISSIONS } from '../../client/core/tables/roleTemplates.ts';
import type { ServerRole } from '../../contract/places/roles.ts';
import type { StoredRole, StoredServer } from '../house.ts';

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
