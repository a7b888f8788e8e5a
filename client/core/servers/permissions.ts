/*
 * Turns a person's permission mask and the server's owner id into a record of named yes-or-no
 * rights.
 */
import { Permission } from '#contract/places/roles.ts';
import type { Server, ServerMember } from '#contract/places/servers.ts';
import { hasPermission } from '#rules/permissions.ts';

/** Returns what a person can do on a server. The owner can do everything, even before the members are loaded. */
export function getPermissions(server: Server, members: readonly ServerMember[], userId: string) {
  const isOwner = server.ownerId === userId;
  // Someone who isn't in the list, for example while it is still empty, gets a mask of 0, so their
  // rights then depend on ownership alone.
  const permissions = members.find(({ id }) => id === userId)?.permissions ?? 0;
  // Ownership is tested before the mask, so an owner with a mask of 0 still gets true for each
  // bit.
  const may = (bit: number) => isOwner || hasPermission(permissions, bit);
  const canManage = may(Permission.ManageServer);
  const canManageChannels = may(Permission.ManageChannels);
  return {
    isOwner,
    canManage,
    canManageChannels,
    canManageRoles: may(Permission.ManageRoles),
    canInvite: may(Permission.CreateInvite),
    canManageMembers: may(Permission.KickMembers) || may(Permission.BanMembers),
    canManageMessages: may(Permission.ManageMessages),
    canPin: may(Permission.PinMessages) || may(Permission.ManageMessages),
    canCreate: may(Permission.CreateEvents),
    canManageEvents: may(Permission.ManageEvents),
    isStaff: canManageChannels || canManage,
  };
}
