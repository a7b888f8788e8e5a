import type { Size } from '#ui/layers/placement.ts';

const MAX_WIDTH = 36;
const MIN_WIDTH = 17;

/**
 * Sizes from the stylesheet, as multiples of a tile's width: the padding of a meld, the gaps between melds,
 * and the height of a tile.
 */
const EDGE = 0.11;
const ROW_GAP = 0.24;
const COLUMN_GAP = 0.34;
const TILE_HEIGHT = 1.28;

/** Returns the total height of the melds. `melds` contains the number of tiles in each. Melds wrap into rows. */
function getHeight(melds: readonly number[], tile: number, width: number): number {
  let rows = 1;
  let used = 0;
  for (const count of melds) {
    const meld = count * (tile + 1) + 2 * EDGE * tile;
    if (used > 0 && used + COLUMN_GAP * tile + meld > width) {
      rows += 1;
      used = 0;
    }
    used += (used > 0 ? COLUMN_GAP * tile : 0) + meld;
  }
  return rows * (TILE_HEIGHT + 2 * EDGE) * tile + (rows - 1) * ROW_GAP * tile;
}

/**
 * Returns the largest tile width at which all melds are visible. If even the smallest readable tiles don't fit, returns
 * their width, and the melds scroll.
 */
export function getMeldTileWidth(melds: readonly number[], { width, height }: Size): number {
  let tile = MAX_WIDTH;
  while (tile > MIN_WIDTH && getHeight(melds, tile, width) > height) tile -= 1;
  return tile;
}
