import { expect, test } from 'vitest';
import { AT_POINTER, place, type Wishes } from './placement.ts';

const VIEW = { width: 1000, height: 600 };
const MENU = { width: 200, height: 300 };

const pointer = (x: number, y: number) => ({ left: x, right: x, top: y, bottom: y });
const button = (x: number, y: number) => ({ left: x, right: x + 40, top: y, bottom: y + 40 });
const menu: Wishes = { gap: 0, align: 'start', side: 'below' };
const tip: Wishes = { gap: 8, align: 'center', side: 'above' };

test.each([
  ['opens at the pointer', pointer(300, 100), MENU, menu, { x: 300, y: 100 }],
  ['opens to the left near the right edge', pointer(900, 100), MENU, menu, { x: 700, y: 100 }],
  ['opens upwards near the lower edge', pointer(300, 500), MENU, menu, { x: 300, y: 200 }],
  [
    'stays in the window where neither side has room',
    pointer(300, 290),
    { width: 200, height: 400 },
    menu,
    { x: 300, y: 192 },
  ],
  [
    'shows its beginning when it is too big for the window',
    pointer(300, 290),
    { width: 2000, height: 900 },
    menu,
    { x: 8, y: 8 },
  ],
  ['centres a tip above its button', button(300, 100), { width: 100, height: 30 }, tip, { x: 270, y: 62 }],
  [
    'puts a tip below a button at the top',
    button(300, 10),
    { width: 100, height: 30 },
    tip,
    { x: 270, y: 58 },
  ],
  ['keeps a tip off the edge', button(0, 100), { width: 100, height: 30 }, tip, { x: 8, y: 62 }],
] as const)('%s', (_, anchor, size, wishes, corner) => {
  expect(place(anchor, size, VIEW, wishes)).toEqual(corner);
});

test.each([
  ['moves up where it would end below the window', pointer(300, 500), { x: 312, y: 292 }],
  ['moves left where it would end beside the window', pointer(900, 100), { x: 792, y: 100 }],
  ['opens beside the pointer, not under it, in the corner', pointer(900, 500), { x: 688, y: 292 }],
] as const)('a menu at the pointer %s', (_, anchor, corner) => {
  expect(AT_POINTER(anchor, MENU, VIEW)).toEqual(corner);
});
