import type { QuarterTurns } from '#contract/places/denLayout.ts';

const TURNS: readonly QuarterTurns[] = [0, 1, 2, 3];

/** Any whole number of quarter turns, as the one from 0 to 3 that looks the same. */
export const quarterTurns = (count: number): QuarterTurns => TURNS[((count % 4) + 4) % 4] ?? 0;

/** How much floor a piece covers along x and along z, as it is turned. */
export const turnedFootprint = (
  { w, d }: { readonly w: number; readonly d: number },
  rot: number,
): readonly [x: number, z: number] => (rot % 2 === 1 ? [d, w] : [w, d]);
