/*
 * Supplies a den's pendant, with a fallback, and checks a proposed one against the size of the
 * room.
 */
import type { DenLayout, DenPendant } from '#contract/places/denLayout.ts';
import { isAbsentOr, isFlag, isRecord, isWithin } from '../values.ts';
import { innerBound } from './size.ts';

/** Lowest and highest brightness that an owner can choose, as a factor. */
export const brightnessRange = [0.2, 3] as const;

export const isBrightness = (value: unknown): boolean => isWithin(value, ...brightnessRange);

export const DEFAULT_PENDANT: DenPendant = { x: 0, z: -1.2 };

/**
 * The default replaces a missing pendant as a whole; it doesn't fill in single fields.
 */
export const denPendant = (den: Pick<DenLayout, 'pendant'>): DenPendant => den.pendant ?? DEFAULT_PENDANT;

/**
 * `half` is half the side of the room: for 6, x and z may reach 5.9 either way.
 */
export function pendantInvalid(pendant: unknown, half: number): boolean {
  const bound = innerBound(half);
  return !(
    isRecord(pendant) &&
    isWithin(pendant.x, -bound, bound) &&
    isWithin(pendant.z, -bound, bound) &&
    isAbsentOr(isFlag, pendant.hidden) &&
    isAbsentOr(isBrightness, pendant.brightness)
  );
}
