import { expect, test } from 'vitest';
import { meldTileWidth } from './meldTileWidth.ts';

const everybodyOpened = [4, 3, 3, 3, 5, 3, 3, 3, 4, 3, 5, 4, 4, 4, 3, 3, 3];

test.each([
  ['three melds in a large window', [3, 3, 4], { width: 440, height: 300 }, 36],
  ['seventeen in a large window', everybodyOpened, { width: 440, height: 300 }, 29],
  ['seventeen in a low one', everybodyOpened, { width: 572, height: 104 }, 20],
  ['what no size makes room for', everybodyOpened, { width: 200, height: 40 }, 17],
])('all melds are in sight: %s', (_, melds, box, tile) => {
  expect(meldTileWidth(melds, box)).toBe(tile);
});
