import type { Size } from '#ui/layers/placement.ts';

const WIDEST = 36;
const NARROWEST = 17;

/** In widths of a tile, as the melds are styled: their own edges, and what lies between them. */
const EDGE = 0.11;
const ROW_GAP = 0.24;
const COLUMN_GAP = 0.34;
const TILE_HEIGHT = 1.28;

/** How high melds of so many tiles are together, in rows that break where the next one no longer fits. */
function heightOf(melds: readonly number[], tile: number, width: number): number {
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

/** The widest tiles with which all melds are in sight, or else tiles that can still be read: then one scrolls. */
export function meldTileWidth(melds: readonly number[], { width, height }: Size): number {
  let tile = WIDEST;
  while (tile > NARROWEST && heightOf(melds, tile, width) > height) tile -= 1;
  return tile;
}
