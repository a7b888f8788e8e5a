import type { DenLayout } from '#contract/places/denLayout.ts';

/** The lengths that a side can have, in metres. */
export const DEN_SIZES = [12, 14, 16, 18, 20, 22, 24] as const;
export const DEFAULT_DEN_SIZE = 12;

/** The distance from the middle of the room to its outer walls. */
export const denHalfSize = (den: Pick<DenLayout, 'size'>): number => (den.size ?? DEFAULT_DEN_SIZE) / 2;

/** How far from the middle a piece may stand. */
export const innerBound = (half: number): number => half - 0.1;

/** The same for a game table, which needs room for its chairs. */
const gameTableBound = (half: number): number => half - 1.6;

export const itemBound = (type: string, half: number): number =>
  type === 'gameTable' ? gameTableBound(half) : innerBound(half);
