import { Permission, type PermissionBits } from '#contract/places/roles.ts';

// Plain arithmetic: values reach bit 48, and the language's bit operators see only 32 bits.

/** Whether this very bit is set, as the role editor shows it. */
export const hasPermissionBit = (value: PermissionBits, bit: number): boolean =>
  Math.floor(value / 2 ** bit) % 2 === 1;

export function setPermissionBit(value: PermissionBits, bit: number, enabled: boolean): PermissionBits {
  if (hasPermissionBit(value, bit) === enabled) return value;
  return enabled ? value + 2 ** bit : value - 2 ** bit;
}

/** Whether the holder may do it: an administrator may do everything. */
export const hasPermission = (value: PermissionBits, bit: number): boolean =>
  hasPermissionBit(value, Permission.Administrator) || hasPermissionBit(value, bit);

/** The value that grants exactly these permissions. */
export const permissionMask = (bits: readonly number[]): PermissionBits =>
  bits.reduce((value, bit) => setPermissionBit(value, bit, true), 0);
