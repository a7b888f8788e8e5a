/*
 * Breaks a role up into fields that can be saved separately, and turns changed fields back into an
 * update. If permissions are among them, the current number is read from the server and only the
 * changed bits are replaced; display fields alone are sent without that read.
 */
import { Permission, type PermissionName, type ServerRole } from '#contract/places/roles.ts';
import { api } from '#core/requests/api.ts';
import { createRecordSaver } from '#core/requests/recordSaver.ts';
import { hasPermissionBit, setPermissionBit } from '#rules/permissions.ts';

export type RoleDisplay = Pick<ServerRole, 'name' | 'color' | 'hoist' | 'mentionable'>;

/** Each permission is a separate field, so that someone else can change another one at the same time. */
export type Switches = Readonly<Record<PermissionName, boolean>>;

/**
 * Display fields and permissions share one flat object, so their names must not overlap:
 * `saveRole` tells them apart by name alone.
 */
type RoleFields = RoleDisplay & Switches;

const PERMISSIONS = Object.entries(Permission) as readonly [PermissionName, number][];

export const createSwitches = (isOn: (bit: number) => boolean) =>
  Object.fromEntries(PERMISSIONS.map(([name, bit]) => [name, isOn(bit)])) as Switches;

export const getRoleFields = ({ name, color, hoist, mentionable, permissions }: ServerRole): RoleFields => ({
  name,
  color,
  hoist,
  mentionable,
  ...createSwitches(bit => hasPermissionBit(permissions, bit)),
});

/** The server stores all permissions as one number, so each change is applied to the latest number. */
const savePermissions = createRecordSaver(
  async (serverId: string, roleId: string, _display: Partial<RoleDisplay>) => {
    // If the role isn't found, the changes are applied to 0.
    const role = (await api.serverRoles(serverId)).find(({ id }) => id === roleId);
    return { permissions: role?.permissions ?? 0 };
  },
  (whole, serverId, roleId, display) => api.updateRole(serverId, roleId, { ...display, ...whole }),
);

/**
 * With a stored number of 5, turning bit 0 off and bit 1 on gives 4 and then 6; bit 2 is kept.
 * Changed display fields travel in the same request.
 */
export function saveRole(serverId: string, roleId: string, changes: Partial<RoleFields>): Promise<void> {
  // Being present in `changes` is what counts, whatever the value. A permission that is present
  // but undefined is turned off.
  const changedPermissions = PERMISSIONS.filter(([name]) => name in changes);
  const display = Object.fromEntries(
    Object.entries(changes).filter(([field]) => !(field in Permission)),
  ) as Partial<RoleDisplay>;
  if (changedPermissions.length === 0) return api.updateRole(serverId, roleId, display);
  return savePermissions(
    stored => ({
      permissions: changedPermissions.reduce(
        (value, [name, bit]) => setPermissionBit(value, bit, changes[name] ?? false),
        stored.permissions,
      ),
    }),
    serverId,
    roleId,
    display,
  );
}
