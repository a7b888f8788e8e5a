import { cutText } from '../text/cutText.ts';

/**
 * Checks for single values of an appearance, which can come from anywhere. Invalid values become the default, and slider
 * values are clamped to their range.
 */

export const hexColorOr = (value: unknown, fallback: string): string =>
  typeof value === 'string' && /^#[\da-f]{6}$/i.test(value) ? value : fallback;

/** Returns the value if it is a valid index for a list of `n` entries, otherwise 0. */
export const indexInRange = (value: unknown, n: number): number =>
  typeof value === 'number' && Number.isInteger(value) && value >= 0 && value < n ? value : 0;

export const clampRange = (value: unknown, min: number, max: number, fallback: number): number =>
  typeof value === 'number' && Number.isFinite(value)
    ? Math.round(Math.min(max, Math.max(min, value)))
    : fallback;

export const clampSigned = (value: unknown, limit: number): number => clampRange(value, -limit, limit, 0);

const PET_NAME_LENGTH = 20;

/** Returns a pet's name without markup characters and line breaks. */
export function sanitizePetName(value: unknown): string {
  if (typeof value !== 'string') return '';
  // biome-ignore lint/suspicious/noControlCharactersInRegex: they are what has to go
  const printable = value.replace(/[\u0000-\u001f\u007f<>]/g, '');
  return cutText(printable.replace(/\s+/g, ' ').trim(), PET_NAME_LENGTH).trimEnd();
}
