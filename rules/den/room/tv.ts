import type { DenLayout, DenTvPlacement } from '#contract/places/denLayout.ts';
import { isQuarterTurn, isRecord, isWithin } from '../values.ts';
import { denHalfSize, innerBound } from './size.ts';

export const DEFAULT_TV_COLOR = '#334f55';
/** Size of a den's TV in metres. Every den has one, which hangs on an outer wall. */
export const TV_FOOTPRINT = { w: 2.6, d: 0, wall: true } as const;

/** Returns where the TV hangs. By default, that is the middle of the north wall. */
export const denTv = (den: Pick<DenLayout, 'tv' | 'size'>): DenTvPlacement =>
  den.tv ?? { x: 0, z: -(denHalfSize(den) - 0.15), rot: 0 };

export function tvInvalid(tv: unknown, half: number): boolean {
  const bound = innerBound(half);
  return !(
    isRecord(tv) &&
    isWithin(tv.x, -bound, bound) &&
    isWithin(tv.z, -bound, bound) &&
    isQuarterTurn(tv.rot)
  );
}
