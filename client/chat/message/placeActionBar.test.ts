/*
 * Tests where the action bar goes when it would cover text or links. The cases change parts of one
 * layout, `around`, and expect the bar's top in pixels.
 */
import { expect, test } from 'vitest';
import { getBarTop } from './placeActionBar.ts';

/**
 * By default a line reaches under the bar, which starts at 640. One that ends at 300 can't be
 * covered.
 */
const line = (top: number, right = 900) => ({ left: 60, right, top, bottom: top + 20 });
const bar = { left: 640, right: 900, top: 183, bottom: 223 };
/** A message with one line of text. */
const row = { left: 0, right: 914, top: 200, bottom: 228 };
const view = { left: 0, right: 914, top: 0, bottom: 600 };
const around = { bar, row, view, text: [line(204)], controls: [], ownControls: [] };
const [above, below] = [line(172), line(232)];

// For the long line from 204 to 224, the 40 px bar fits at 204 − 40 = 164 or at 224. 164 wins,
// being nearer to 183.
test.each([
  ['over the upper edge of a short message', { text: [line(204, 300)] }, 183],
  ['above a long line', {}, 164],
  ['below a long line, if there is a link above', { controls: [above] }, 224],
  ['on a long line between links', { controls: [above, below] }, 192],
  [
    'on a link in another message, not in its own',
    { controls: [above, line(204), below], ownControls: [line(204)] },
    164,
  ],
  ['below the first line at the top of the list', { view: { ...view, top: 190 } }, 224],
  [
    'between the links of a long message',
    { row: { ...row, top: -500, bottom: 900 }, text: [], controls: [above, line(250)] },
    192,
  ],
] as const)('the action bar is %s', (_, change, top) => {
  expect(getBarTop({ ...around, ...change })).toBe(top);
});
