/** A number whose bit n is set when the permission numbered n is granted. Test it with `hasPermission`. */
export type PermissionBits = number;

export type ServerRole = {
  readonly id: string;
  readonly name: string;
  /** Null or empty for no colour. */
  readonly color: string | null;
  readonly position: number;
  /** The role every member has. */
  readonly isDefault: boolean;
  /** Members with this role are listed apart. */
  readonly hoist: boolean;
  readonly mentionable: boolean;
  readonly permissions: PermissionBits;
  readonly memberCount: number;
};
