/*
 * Works out whether a den's contents fit a new size, and either names what is in the way or
 * returns a changed copy. Only shrinking can be blocked, and then nothing is moved at all.
 * Otherwise, the TV and the pieces on the outer walls are pushed back to the new walls, keeping
 * their position along them.
 */
import type { DenItem, DenItemType, DenLayout, DenTvPlacement } from '#contract/places/denLayout.ts';
import { DEN_CATALOG } from '../furniture/catalog.ts';
import { isKnownItem } from '../furniture/itemFields.ts';
import { denPendant, pendantInvalid } from '../room/pendant.ts';
import { denHalfSize, innerBound, itemBound } from '../room/size.ts';
import { denTv } from '../room/tv.ts';
import { wallInvalid } from '../room/walls.ts';
import { denWindows, windowsInvalid } from '../room/windows.ts';
import { againstOuterWall, alongOuterWall, wallAlongLimit } from './outerWalls.ts';
import { mountedWallIndex } from './wallFaces.ts';

/** The den in its new size, or the labels of everything that is in the way. */
type DenResize = { readonly blocked: readonly string[] } | { readonly data: DenLayout };

/** Changes the size of a den. Things on the outer walls move with the walls. Everything else stays where it is. */
export function resizeDen(den: DenLayout, size: number): DenResize {
  const half = size / 2;
  const shrinks = half < denHalfSize(den);
  const isOutside = ({ x, z }: DenItem, bound: number) => Math.max(Math.abs(x), Math.abs(z)) > bound;
  // Only the position along the wall matters here, since the distance from the middle is
  // recalculated later. For a half size of 6, the limit is at most 4.8, so a clock at x = 6 on the
  // north wall blocks the change.
  const fitsAlong = (type: DenItemType | 'tv', place: DenTvPlacement) =>
    Math.abs(alongOuterWall(place)) <= wallAlongLimit(type, half);

  // `isKnownItem` has to come first, because an unknown type has no catalogue entry to read `wall`
  // from.
  const isWallPiece = (item: DenItem) => isKnownItem(item) && DEN_CATALOG[item.type].wall === true;
  // A wall piece that is on none of the interior walls counts as hanging on an outer one.
  const hangsOutside = (item: DenItem) => isWallPiece(item) && mountedWallIndex(item, den.walls) < 0;
  const isInTheWay = (item: DenItem): boolean => {
    if (hangsOutside(item)) return !fitsAlong(item.type, item);
    return isOutside(item, isWallPiece(item) ? innerBound(half) : itemBound(item.type, half));
  };

  const tv = denTv(den);
  const blocked = shrinks
    ? [
        ...den.items
          .filter(isInTheWay)
          .map(item => (isKnownItem(item) ? DEN_CATALOG[item.type].label : 'An item from a newer version')),
        ...(fitsAlong('tv', tv) ? [] : ['TV']),
        ...(den.walls?.some(wall => wallInvalid(wall, half)) ? ['Wall'] : []),
        ...(windowsInvalid(denWindows(den), half) ? ['Window'] : []),
        ...(pendantInvalid(denPendant(den), half) ? ['Hanging lamp'] : []),
      ]
    : [];
  if (blocked.length > 0) return { blocked };
  // Spreading the new place last replaces only `x`, `z` and `rot`, so colours and other fields
  // survive.
  const items = den.items.map(item =>
    hangsOutside(item) ? { ...item, ...againstOuterWall(item.type, item, half) } : item,
  );
  return { data: { ...den, size, items, tv: againstOuterWall('tv', tv, half) } };
}
