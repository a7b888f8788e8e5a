import type { DenLayout } from '#contract/places/denLayout.ts';

/** Possible lengths of a side, in metres. */
export const DEN_SIZES = [12, 14, 16, 18, 20, 22, 24] as const;
export const DEFAULT_DEN_SIZE = 12;

/** Returns the distance from the middle of the room to its outer walls. */
export const denHalfSize = (den: Pick<DenLayout, 'size'>): number => (den.size ?? DEFAULT_DEN_SIZE) / 2;

/** Returns how far from the middle a piece can stand. */
export const innerBound = (half: number): number => half - 0.1;

/** Game tables have to stay further away from the walls, because they need space for their chairs. */
const gameTableBound = (half: number): number => half - 1.6;

export const itemBound = (type: string, half: number): number =>
  type === 'gameTable' ? gameTableBound(half) : innerBound(half);
