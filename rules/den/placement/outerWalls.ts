import type { DenItemType, QuarterTurns } from '#contract/places/denLayout.ts';
import { roundTo } from '../../rooms/floor.ts';
import { itemFootprint } from '../furniture/itemFields.ts';

/** Returns how far from the middle of an outer wall a piece can hang, so that it stays clear of the corners. */
export const wallAlongLimit = (type: DenItemType | 'tv', half: number): number =>
  Math.min(half - 1.2, half - 0.15 - itemFootprint(type).w / 2);

type Place = { readonly x: number; readonly z: number; readonly rot: QuarterTurns };

/** Moves a piece straight back until it touches the outer wall behind it. */
export function againstOuterWall(type: DenItemType | 'tv', { x, z, rot }: Place, half: number): Place {
  const depth = roundTo(half - 0.15 - itemFootprint(type).d / 2, 3);
  switch (rot) {
    case 0:
      return { x, z: -depth, rot };
    case 1:
      return { x: -depth, z, rot };
    case 2:
      return { x, z: depth, rot };
    case 3:
      return { x: depth, z, rot };
  }
}

/** Returns the rotation of a piece that has its back to the nearest outer wall. */
export function facingIn(x: number, z: number): QuarterTurns {
  if (Math.abs(x) > Math.abs(z)) return x < 0 ? 1 : 3;
  return z < 0 ? 0 : 2;
}

export const alongOuterWall = ({ x, z, rot }: Place): number => (rot % 2 === 0 ? x : z);
