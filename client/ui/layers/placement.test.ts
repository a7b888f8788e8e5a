/*
 * Checks the top left corner that `getLayerPosition` returns for an anchor and a layer size in a
 * window of 1000 by 600. Menus start at a pointer, which is an anchor without any size, and tips
 * are centred on a button of 40 by 40.
 */
import { expect, test } from 'vitest';
import { getLayerPosition, type PlacementOptions } from './placement.ts';

const VIEW = { width: 1000, height: 600 };
const MENU = { width: 200, height: 300 };

const pointer = (x: number, y: number) => ({ left: x, right: x, top: y, bottom: y });
const button = (x: number, y: number) => ({ left: x, right: x + 40, top: y, bottom: y + 40 });
const menu: PlacementOptions = { gap: 0, align: 'start', side: 'below' };
const tip: PlacementOptions = { gap: 8, align: 'center', side: 'above' };

// The tip's x is 300 + 20 − 50 = 270 and its y is 100 − 8 − 30 = 62. At y 10 it would start at
// −28, so it goes below: 10 + 40 + 8 = 58.
test.each([
  ['opens at the pointer', pointer(300, 100), MENU, menu, { x: 300, y: 100 }],
  ['opens to the left near the right edge', pointer(900, 100), MENU, menu, { x: 700, y: 100 }],
  ['opens upwards near the lower edge', pointer(300, 500), MENU, menu, { x: 300, y: 200 }],
  [
    'keeps the top left corner visible if the menu is too big for the window',
    pointer(300, 0),
    { width: 2000, height: 900 },
    menu,
    { x: 8, y: 8 },
  ],
  ['centres a tip above its button', button(300, 100), { width: 100, height: 30 }, tip, { x: 270, y: 62 }],
  [
    'puts a tooltip below a button at the top',
    button(300, 10),
    { width: 100, height: 30 },
    tip,
    { x: 270, y: 58 },
  ],
  ['keeps a tip off the edge', button(0, 100), { width: 100, height: 30 }, tip, { x: 8, y: 62 }],
] as const)('%s', (_, anchor, size, options, corner) => {
  expect(getLayerPosition(anchor, size, VIEW, options)).toEqual(corner);
});
