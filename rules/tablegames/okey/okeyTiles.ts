import { illegalMove } from '../illegalMove.ts';
import { seededRandom } from '../seededRandom.ts';

/**
 * The 106 tiles of the Okey games: each colour and number twice (ids 0 to 103), and two fake jokers. In each deal, one
 * value is the okey. Its two tiles are wild, and the fake jokers take over its value.
 */

export const OKEY_COLORS = ['red', 'yellow', 'blue', 'black'] as const;

export const HIGHEST_NUMBER = 13;

/** Stands for a tile that the player isn't allowed to see. */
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

/** Returns what is printed on a tile. Fake jokers have no colour and no number of their own. */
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

/** Returns the okey of a deal: the value after the indicator, with 1 after 13. */
export function okeyOf(indicator: number): TileValue {
  const { color, number } = decodeOkeyTile(indicator);
  return { color, number: (number % HIGHEST_NUMBER) + 1 };
}

/** True if a tile is one of the two real okeys, which can stand for any tile. */
export function isWildTile(id: number, okey: TileValue): boolean {
  return getTileValue(id, okey) === null;
}

/** Returns the value that a tile counts as: null for a wild tile, and the okey's value for a fake joker. */
export function getTileValue(id: number, okey: TileValue): TileValue | null {
  const tile = decodeOkeyTile(id);
  if (tile.fakeJoker) return okey;
  return tile.color === okey.color && tile.number === okey.number ? null : tile;
}

/** Returns an index for each of the 52 values, colour by colour. */
export function getValueIndex({ color, number }: TileValue): number {
  return color * HIGHEST_NUMBER + number - 1;
}

export type OkeyDeal = {
  readonly hands: readonly (readonly number[])[];
  /** The next tile to draw comes first. */
  readonly pile: readonly number[];
  readonly indicator: number;
};

/** Shuffles the tiles with the table's seed, and deals hands of these sizes. */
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
