import { partitionMelds } from '#rules/tablegames/okey/okeyMelds.ts';
import {
  getTileValue,
  HIGHEST_NUMBER,
  OKEY_COLORS,
  type TileValue,
} from '#rules/tablegames/okey/okeyTiles.ts';

type Tiles = readonly number[];

/** The tile in each slot of the rack. Null is a gap. */
export type Rack = readonly (number | null)[];

export const RACK_ROW = 15;
const RACK_SLOTS = 2 * RACK_ROW;

/** Updates the rack to the current hand: played tiles leave gaps, and new tiles go into the first gaps. */
export function rackSlots(layout: Rack, hand: Tiles): Rack {
  const inHand = new Set(hand);
  const slots = layout.map(tile => (tile !== null && inHand.has(tile) ? tile : null));
  while (slots.length < RACK_SLOTS) slots.push(null);
  const placed = new Set(slots);
  for (const tile of hand) {
    if (placed.has(tile)) continue;
    const gap = slots.indexOf(null);
    slots[gap < 0 ? slots.length : gap] = tile;
  }
  return slots;
}

/** Moves a tile to another slot. The tiles in the way move towards the nearest gap. */
export function moveRackTile(slots: Rack, from: number, to: number): Rack {
  const tile = slots[from];
  if (from === to || tile === undefined || tile === null) return slots;
  const rest = slots.with(from, null);
  if (rest[to] === null) return rest.with(to, tile);
  const gaps = [...rest.keys()].filter(slot => rest[slot] === null);
  // If two gaps are equally near, uses the later one.
  const [gap] = gaps.sort((a, b) => Math.abs(a - to) - Math.abs(b - to) || b - a);
  return gap === undefined ? slots : rest.toSpliced(gap, 1).toSpliced(to, 0, tile);
}

type Grouped = { readonly melds: readonly Tiles[]; readonly rest: Tiles };

/**
 * Finds the melds in a hand. If there are melds that use all tiles, or all but one, returns those. If not, returns the
 * obvious groups, without wild tiles.
 */
export function groupOkeyHand(tiles: Tiles, okey: TileValue): Grouped {
  const whole = partitionMelds(tiles, okey);
  if (whole) return { melds: whole, rest: [] };
  for (const [at, tile] of tiles.entries()) {
    const melds = partitionMelds(tiles.toSpliced(at, 1), okey);
    if (melds) return { melds, rest: [tile] };
  }
  return openGroups(tiles, okey);
}

/** Sorts by colour, then by number. Wild tiles come last. */
function okeySortKey(tile: number, okey: TileValue): number {
  const value = getTileValue(tile, okey);
  return value ? value.color * 100 + value.number : Number.POSITIVE_INFINITY;
}

function openGroups(tiles: Tiles, okey: TileValue): Grouped {
  const left = tiles.toSorted((a, b) => okeySortKey(a, okey) - okeySortKey(b, okey) || 0);
  const find = (color: number, number: number) =>
    left.find(tile => okeySortKey(tile, okey) === color * 100 + number);
  const melds: Tiles[] = [];
  const take = (found: Tiles) => {
    if (found.length < 3) return;
    melds.push(found);
    for (const tile of found) left.splice(left.indexOf(tile), 1);
  };
  const numbers = Array.from({ length: HIGHEST_NUMBER }, (_, at) => at + 1);
  for (const color of OKEY_COLORS.keys()) {
    let run: number[] = [];
    for (const number of numbers) {
      const tile = find(color, number);
      if (tile !== undefined) run.push(tile);
      else {
        take(run);
        run = [];
      }
    }
    take(run);
  }
  for (const number of numbers) take([...OKEY_COLORS.keys()].flatMap(color => find(color, number) ?? []));
  return { melds, rest: left };
}

/** Arranges a hand: the melds with gaps between them, then the remaining tiles. */
export function autoArrangeRack(tiles: Tiles, okey: TileValue): Rack {
  const { melds, rest } = groupOkeyHand(tiles, okey);
  const slots: (number | null)[] = [];
  const isRowStart = () => slots.length % RACK_ROW === 0;
  for (const meld of melds) {
    const isTooLong = (slots.length % RACK_ROW) + meld.length > RACK_ROW;
    while (isTooLong && meld.length <= RACK_ROW && !isRowStart()) slots.push(null);
    slots.push(...meld);
    if (!isRowStart()) slots.push(null);
  }
  slots.push(...rest);
  // Tiles that don't fit after the melds go into the gaps between them.
  return rackSlots(slots.slice(0, RACK_SLOTS), tiles);
}
