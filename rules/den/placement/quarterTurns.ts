import type { QuarterTurns } from '#contract/places/denLayout.ts';

const TURNS: readonly QuarterTurns[] = [0, 1, 2, 3];

/** Converts any number of quarter turns to the equivalent number from 0 to 3. */
export const quarterTurns = (count: number): QuarterTurns => TURNS[((count % 4) + 4) % 4] ?? 0;

/** Returns the size of a piece along x and z in its current rotation. */
export const turnedFootprint = (
  { w, d }: { readonly w: number; readonly d: number },
  rot: number,
): readonly [x: number, z: number] => (rot % 2 === 1 ? [d, w] : [w, d]);
