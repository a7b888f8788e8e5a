import { expect, test } from 'vitest';
import { Permission } from '#contract/places/roles.ts';
import { PERMISSION_GROUPS } from '#settings/server/roles/permissionGroups.ts';
import { hasPermission, hasPermissionBit, permissionMask, setPermissionBit } from './permissions.ts';
import { ROLE_TEMPLATES } from './roleTemplates.ts';

const ADMINISTRATOR_ONLY = 281474976710656;

test('distinguishes permissions above the 32nd bit from those below', () => {
  expect(hasPermissionBit(4294967296, Permission.Connect)).toBe(true);
  expect(hasPermissionBit(4294967296, Permission.ViewChannels)).toBe(false);
  expect(setPermissionBit(0, Permission.Administrator, true)).toBe(ADMINISTRATOR_ONLY);
  expect(setPermissionBit(ADMINISTRATOR_ONLY + 3, Permission.Administrator, false)).toBe(3);
  expect(setPermissionBit(3, Permission.ManageChannels, true)).toBe(3);
  expect(permissionMask([Permission.Connect, Permission.Connect])).toBe(4294967296);
});

test('an administrator has all permissions, although only the administrator bit is set', () => {
  expect(hasPermission(ADMINISTRATOR_ONLY, Permission.ManageRoles)).toBe(true);
  expect(hasPermissionBit(ADMINISTRATOR_ONLY, Permission.ManageRoles)).toBe(false);
});

test('the permissions of the role templates have not changed', () => {
  expect(ROLE_TEMPLATES.map(template => [template.id, template.permissions])).toEqual([
    ['member', 132212858929921],
    ['moderator', 136336086269731],
    ['admin', 281474976710655],
    ['custom', 0],
  ]);
});

test('the role editor lists every permission once, in bit order', () => {
  const keys = PERMISSION_GROUPS.flatMap(group => group.perms.map(({ key }) => key));
  expect(keys.map(key => Permission[key])).toEqual([...Array(49).keys()]);
});
