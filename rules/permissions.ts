import { Permission, type PermissionBits } from '#contract/places/roles.ts';

// These functions use plain arithmetic, because values go up to bit 48 and JavaScript's bitwise
// operators only handle 32 bits.

/**
 * True if this bit itself is set, as the role editor shows it. Unlike `hasPermission`, ignores that
 * administrators have all permissions.
 */
export const hasPermissionBit = (value: PermissionBits, bit: number): boolean =>
  Math.floor(value / 2 ** bit) % 2 === 1;

export function setPermissionBit(value: PermissionBits, bit: number, enabled: boolean): PermissionBits {
  if (hasPermissionBit(value, bit) === enabled) return value;
  return enabled ? value + 2 ** bit : value - 2 ** bit;
}

/** True if the value grants this permission. Administrators have all of them. */
export const hasPermission = (value: PermissionBits, bit: number): boolean =>
  hasPermissionBit(value, Permission.Administrator) || hasPermissionBit(value, bit);

export const permissionMask = (bits: readonly number[]): PermissionBits =>
  bits.reduce((value, bit) => setPermissionBit(value, bit, true), 0);
