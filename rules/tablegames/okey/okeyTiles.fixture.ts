import { decodeOkeyTile, OKEY_COLORS } from './okeyTiles.ts';

/**
 * Reads the tiles of a written hand. Colours are first letters: red, yellow, blue, and k for black. "joker" is a fake
 * joker. The second of two equal tiles is the other copy.
 */
export function tiles(written: string): number[] {
  const ids: number[] = [];
  for (const name of written.split(' ')) {
    const first = name === 'joker' ? 104 : 'rybk'.indexOf(name.charAt(0)) * 13 + Number(name.slice(1)) - 1;
    const copy = name === 'joker' ? 105 : first + 52;
    ids.push(ids.includes(first) ? copy : first);
  }
  return ids;
}

/** Writes tiles in the form that `tiles` reads. */
export function written(ids: readonly number[]): string {
  return ids
    .map(id => {
      const { color, number, fakeJoker } = decodeOkeyTile(id);
      if (fakeJoker) return 'joker';
      return `${OKEY_COLORS[color] === 'black' ? 'k' : OKEY_COLORS[color]?.charAt(0)}${number}`;
    })
    .join(' ');
}
