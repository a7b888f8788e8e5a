import { illegalMove } from '../illegalMove.ts';
import { seededRandom } from '../seededRandom.ts';

/**
 * The 106 tiles of the Okey games: every colour and number twice (ids 0 to 103) and two fake jokers. One value
 * of each deal is the okey: its two tiles are wild, and the fake jokers stand in their place.
 */

/** The colours by index. */
export const OKEY_COLORS = ['red', 'yellow', 'blue', 'black'] as const;

export const HIGHEST_NUMBER = 13;

/** What a player sees in place of a tile that is not theirs to see. */
export const HIDDEN_TILE = -1;

const COLOURED_VALUES = OKEY_COLORS.length * HIGHEST_NUMBER;
const FIRST_FAKE_JOKER = 2 * COLOURED_VALUES;
const TILE_COUNT = FIRST_FAKE_JOKER + 2;

export type TileValue = {
  /** Index in `OKEY_COLORS`. */
  readonly color: number;
  readonly number: number;
};

type OkeyTile = TileValue & { readonly fakeJoker: boolean };

/** What is printed on a tile; a fake joker carries no colour and no number of its own. */
export function decodeOkeyTile(id: number): OkeyTile {
  if (!Number.isInteger(id) || id < 0 || id >= TILE_COUNT) throw illegalMove(`no tile ${id}`);
  if (id >= FIRST_FAKE_JOKER) return { color: 0, number: 0, fakeJoker: true };
  const value = id % COLOURED_VALUES;
  return {
    color: Math.floor(value / HIGHEST_NUMBER),
    number: (value % HIGHEST_NUMBER) + 1,
    fakeJoker: false,
  };
}

/** The okey of a deal: the value that follows the indicator, with 1 after 13. */
export function okeyOf(indicator: number): TileValue {
  const { color, number } = decodeOkeyTile(indicator);
  return { color, number: (number % HIGHEST_NUMBER) + 1 };
}

/** Whether a tile is one of the two real okeys, which stand for any tile. */
export function isWildTile(id: number, okey: TileValue): boolean {
  return tileValue(id, okey) === null;
}

/** What a tile counts as: nothing fixed for a wild one, the okey's value for a fake joker. */
export function tileValue(id: number, okey: TileValue): TileValue | null {
  const tile = decodeOkeyTile(id);
  if (tile.fakeJoker) return okey;
  return tile.color === okey.color && tile.number === okey.number ? null : tile;
}

/** One index for each of the 52 values, colour by colour. */
export function valueIndex({ color, number }: TileValue): number {
  return color * HIGHEST_NUMBER + number - 1;
}

export type OkeyDeal = {
  readonly hands: readonly (readonly number[])[];
  /** Draws take the first. */
  readonly pile: readonly number[];
  readonly indicator: number;
};

/** Shuffles the tiles by the table's seed and deals hands of the given sizes. */
export function dealOkeyTiles(seed: number, handSizes: readonly number[]): OkeyDeal {
  const tiles = shuffledTiles(seed);
  const indicatorAt = tiles.findLastIndex(id => !decodeOkeyTile(id).fakeJoker);
  const [indicator = 0] = tiles.splice(indicatorAt, 1);
  const hands = handSizes.map(size => tiles.splice(0, size));
  return { hands, pile: tiles, indicator };
}

function shuffledTiles(seed: number): number[] {
  const random = seededRandom(seed);
  const tiles = Array.from({ length: TILE_COUNT }, (_, id) => id);
  for (let last = TILE_COUNT - 1; last > 0; last--) {
    const other = Math.floor(random() * (last + 1));
    [tiles[last], tiles[other]] = [tiles[other] ?? 0, tiles[last] ?? 0];
  }
  return tiles;
}
