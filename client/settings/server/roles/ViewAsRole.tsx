/*
 * Shows in a dialog what a role allows, how many members have it, and a warning if it includes
 * Administrator. Everything is derived from the role and the members passed in, without a request
 * or any state. The check for whether a member has a role is shared with the list in which roles
 * are assigned.
 */
import { Permission, type ServerRole } from '#contract/places/roles.ts';
import type { ServerMember } from '#contract/places/servers.ts';
import { hasPermission, hasPermissionBit } from '#rules/permissions.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Dialog } from '#ui/layers/Dialog.tsx';
import { PERMISSION_GROUPS } from './permissionGroups.ts';
import { getRoleName, RoleDot } from './RoleDot.tsx';
import styles from './roles.module.css';

type ViewAsRoleProps = {
  role: ServerRole;
  members: readonly ServerMember[];
  onClose(): void;
};

export const hasRole = ({ roles }: ServerMember, roleId: string) => roles.some(({ id }) => id === roleId);

/** Lists everything that a role is allowed to do. */
export function ViewAsRole({ role, members, onClose }: ViewAsRoleProps) {
  const { permissions, isDefault } = role;
  // Flattening keeps the order of the groups, so the permissions appear in the same order as in
  // the editor.
  const granted = PERMISSION_GROUPS.flatMap(({ perms }) => perms).filter(({ key }) =>
    hasPermission(permissions, Permission[key]),
  );
  // The default role counts everyone without looking at their roles. With five members of whom two
  // list the role, the result is five for the default role and two for another.
  const holders = members.filter(member => isDefault || hasRole(member, role.id));
  return (
    <Dialog
      wide
      className="roles-overlay"
      title={
        <>
          <RoleDot color={role.color} /> Viewing as {getRoleName(role)}
        </>
      }
      onClose={onClose}
      actions={
        <Button kind="primary" onClick={onClose}>
          Done
        </Button>
      }
    >
      <p>{holders.length} member(s) have this role. This role can:</p>
      {hasPermissionBit(permissions, Permission.Administrator) && (
        <p className={styles.warning}>⚠ Administrator — bypasses every permission and restriction.</p>
      )}
      <ul className={styles.granted}>
        {granted.map(({ key, label }) => (
          <li key={key}>✓ {label}</li>
        ))}
      </ul>
      {granted.length === 0 && <p>No permissions granted.</p>}
    </Dialog>
  );
}
