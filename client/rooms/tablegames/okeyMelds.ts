import { HIGHEST_NUMBER, OKEY_COLORS, type TileValue, tileValue, valueIndex } from './okeyTiles.ts';

export type OkeyMeld = { readonly kind: 'run' | 'group'; readonly points: number };

/**
 * What the tiles make in the order they lie: a run (one colour, rising by one, never from 13 to 1), a group (one
 * number in up to four colours) or nothing. Wild tiles take the value their place asks for.
 */
export function meldOf(tiles: readonly number[], okey: TileValue): OkeyMeld | null {
  const length = tiles.length;
  if (length < 3 || new Set(tiles).size < length) return null;
  const values = tiles.map(tile => tileValue(tile, okey));
  const shown = values.filter(value => value !== null);
  const first = shown[0];
  if (!first) return null;

  const lowest = first.number - values.indexOf(first);
  const highest = lowest + length - 1;
  const rises = values.every(
    (value, at) => !value || (value.color === first.color && value.number === lowest + at),
  );
  if (rises && lowest >= 1 && highest <= HIGHEST_NUMBER) {
    return { kind: 'run', points: ((lowest + highest) * length) / 2 };
  }

  const oneNumber = shown.every(value => value.number === first.number);
  const colors = new Set(shown.map(value => value.color));
  if (oneNumber && colors.size === shown.length && length <= OKEY_COLORS.length) {
    return { kind: 'group', points: first.number * length };
  }
  return null;
}

/** Whether two tiles are a pair: of one value, or with a wild tile among them. */
export function isOkeyPair(tiles: readonly number[], okey: TileValue): boolean {
  const [one, other] = tiles;
  if (tiles.length !== 2 || one === undefined || other === undefined || one === other) return false;
  const value = tileValue(one, okey);
  const otherValue = tileValue(other, okey);
  return !value || !otherValue || valueIndex(value) === valueIndex(otherValue);
}
