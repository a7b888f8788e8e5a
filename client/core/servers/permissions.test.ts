/*
 * Checks which rights one person gets on a server that `maya` owns. Two cases use an empty member
 * list, and the rest go through a helper that makes `theo` the single member, with a mask built
 * from the given bits.
 */
import { expect, test } from 'vitest';
import { Permission } from '#contract/places/roles.ts';
import type { Server, ServerMember } from '#contract/places/servers.ts';
import { permissionMask } from '#rules/permissions.ts';
import { getPermissions } from './permissions.ts';

const server = { ownerId: 'maya' } as Server;
const rights = (...bits: readonly number[]) =>
  getPermissions(server, [{ id: 'theo', permissions: permissionMask(bits) } as ServerMember], 'theo');

test('allows the owner everything before the members are loaded, and others nothing', () => {
  expect(Object.values(getPermissions(server, [], 'maya'))).not.toContain(false);
  expect(Object.values(getPermissions(server, [], 'theo'))).not.toContain(true);
});

test('allows administrators everything except owning the server, and counts people who can manage channels as staff', () => {
  const { isOwner, ...others } = rights(Permission.Administrator);
  expect([isOwner, ...Object.values(others)]).toEqual([false, ...Object.values(others).map(() => true)]);
  // `ManageChannels` alone is enough for `isStaff`, but `canManage` needs `ManageServer`, so the
  // two flags must stay separate.
  expect(rights(Permission.ManageChannels)).toMatchObject({ isStaff: true, canManage: false });
  expect(rights(Permission.BanMembers)).toMatchObject({ isStaff: false, canManageMembers: true });
});
