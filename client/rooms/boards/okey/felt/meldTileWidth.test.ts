/*
 * Checks the chosen width at both limits, 36 and 17, and at two widths between them.
 */
import { expect, test } from 'vitest';
import { getMeldTileWidth } from './meldTileWidth.ts';

/**
 * Seventeen melds, 60 tiles in all.
 */
const everyoneOpened = [4, 3, 3, 3, 5, 3, 3, 3, 4, 3, 5, 4, 4, 4, 3, 3, 3];

// At 36 the three melds take about 418 of the 440 available, so one row holds them.
test.each([
  ['three melds in a large window', [3, 3, 4], { width: 440, height: 300 }, 36],
  ['seventeen in a large window', everyoneOpened, { width: 440, height: 300 }, 29],
  ['seventeen in a short window', everyoneOpened, { width: 572, height: 104 }, 20],
  ['seventeen in a tiny window, with the smallest tiles', everyoneOpened, { width: 200, height: 40 }, 17],
])('chooses the tile width for the melds on the table: %s', (_, melds, box, tile) => {
  expect(getMeldTileWidth(melds, box)).toBe(tile);
});
