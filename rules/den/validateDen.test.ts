/*
 * Tests which dens `validateDen` accepts, and the helpers that fill in what an owner left open:
 * windows, the stage of a fig tree, the small things on tables and the colours of rugs. Most cases
 * change one thing in a valid den without furniture, and compare the list of invalid parts. An
 * empty list means that the den is valid.
 */
import { expect, test } from 'vitest';
import type { DenItem, DenLayout } from '#contract/places/denLayout.ts';
import { figStage, localDateText } from './furniture/figTree.ts';
import { itemSlots, itemTint } from './furniture/itemFields.ts';
import { DEN_PRESETS, defaultDen } from './presets.ts';
import { denWindows } from './room/windows.ts';
import { validateDen } from './validateDen.ts';

/**
 * Has no furniture, so `item` in a result can only come from the pieces that a test adds.
 */
const EMPTY: DenLayout = { ...defaultDen(), items: [] };
/**
 * The two constants cover both forms of path: two runs of 32 characters joined by an underscore,
 * and a single run.
 */
const IMAGE = `/api/uploads/${'a'.repeat(32)}_${'0'.repeat(32)}.png`;
const PHOTO = `/api/uploads/${'b'.repeat(32)}.jpeg`;

test.each(Object.entries(DEN_PRESETS))('the preset %s is valid', (_, { data }) => {
  expect(validateDen(data)).toEqual([]);
});

test('the default den is a new copy each time', () => {
  const one = defaultDen();
  Object.assign(one.items[0] ?? {}, { x: 3 });
  // The first piece of the theme is a rug at x = 0. A 3 here would mean that the copies share
  // their pieces.
  expect(defaultDen().items[0]?.x).toBe(0);
});

/**
 * Exactly as long as `minWallLength`, so it is the shortest wall that passes.
 */
const wall = { x1: 0, z1: 0, x2: 0, z2: 0.5 };
/**
 * At 2 m, it is within the 2.5 m allowed for doorways; the row that stretches it to 3 m fails.
 */
const doorway = { ...wall, z2: 2, door: true };

// The parts are expected in the order in which `validateDen` reports them. `toString` and
// `constructor` exist on ordinary objects, so these rows fail if a lookup accepts inherited keys.
// A window of 3.2 m at x = 3.5 ends at 5.1, within the limit of 6 - 0.5 = 5.5, but at x = 4 it
// ends at 5.6. A wall has to run along one axis: `z2: 0` shrinks it to a point, and `x2: 1` makes
// it diagonal.
test.each<[Record<string, unknown>, readonly string[]]>([
  [{ preset: 'toString' }, ['preset']],
  [{ wall: 'red', floor: '#12345' }, ['colour']],
  [{ mood: 'constructor', view: null, weather: 'fog' }, ['mood', 'view', 'weather']],
  [{ weather: null, size: null, windows: null, walls: null, tv: null, pendant: null, tvColor: null }, []],
  [
    { photoBoardInitialized: 'yes', tvColor: 'x', windowPlantPotColor: 'x', ceilingColor: 'x' },
    ['photoBoardInitialized', 'tvColor', 'windowPlantPotColor', 'style'],
  ],
  [{ items: 'none', walls: 'none' }, ['items', 'walls']],
  [{ windows: [] }, []],
  [{ windows: Array.from({ length: 13 }, () => ({ x: 0, w: 1.2 })) }, ['windows']],
  [{ windows: [{ x: 0, w: 2 }] }, ['windows']],
  [{ windows: [{ x: 0.25, w: 1.2 }] }, ['windows']],
  [{ windows: [{ x: 3.5, w: 3.2 }] }, []],
  [{ windows: [{ x: 4, w: 3.2 }] }, ['windows']],
  // Pairs of windows: with 1.3 m of wall between them, with 0.8 m, and on different walls.
  [
    {
      windows: [
        { x: -1, w: 1.2 },
        { x: 1.5, w: 1.2 },
      ],
    },
    [],
  ],
  [
    {
      windows: [
        { x: 1, w: 1.2 },
        { x: -1, w: 1.2 },
      ],
    },
    ['windows'],
  ],
  [
    {
      windows: [
        { x: 1, w: 1.2 },
        { x: 1, w: 1.2, wall: 'N' },
      ],
    },
    [],
  ],
  [{ windows: [null] }, ['windows']],
  [{ walls: [wall, doorway] }, []],
  [{ walls: [{ ...wall, z2: 0 }] }, ['walls']],
  [{ walls: [{ ...wall, x2: 1 }] }, ['walls']],
  [{ walls: [{ ...wall, z2: 6.5 }] }, ['walls']],
  [{ walls: [{ ...doorway, z2: 3 }] }, ['walls']],
  [{ walls: [{ ...wall, style: 'wood' }] }, ['walls']],
  [{ walls: [{ ...doorway, style: 'wood', doorColor: '#ffffff' }] }, []],
  [{ walls: [{ ...doorway, style: 'open', doorColor: '#ffffff' }] }, ['walls']],
  [{ walls: Array.from({ length: 81 }, () => wall) }, ['walls']],
  [{ tv: { x: 0, z: 6, rot: 0 }, pendant: { x: 0, z: 0, brightness: 4 } }, ['pendant', 'tv']],
  // If the size is unknown, the furniture is checked as in the smallest room.
  [{ size: 13, items: [{ type: 'sofa', x: 6.2, z: 0, rot: 0 }] }, ['size', 'item']],
])('%j makes these parts invalid: %j', (change, bad) => {
  expect(validateDen({ ...EMPTY, ...change })).toEqual(bad);
});

test('rejects input that is not a den, without throwing', () => {
  // Each value gives the same list as a den with no fields: the required parts are reported, while
  // absent optional ones pass.
  for (const odd of [null, undefined, 7, 'den', []])
    expect(validateDen(odd)).toEqual(['preset', 'colour', 'mood', 'view', 'items']);
});

/**
 * `fields` comes last, so a case can override the position and rotation.
 */
const item = (type: string, fields: object = {}) => ({ type, x: 0, z: 0, rot: 0, ...fields });

// Limits are tested from both sides, such as 80 and 81 characters for a caption. A sofa may stand
// at x = 4.5, but a game table only up to 6 - 1.6 = 4.4. A field that doesn't belong to the type
// is rejected whatever its value, as with `heightOffset: 0` on a sofa, whereas a null colour
// counts as absent.
test.each<[boolean, unknown]>([
  [true, item('sofa', { x: 4.5, cushionColor: '#FFaa00', color: null })],
  [false, item('gameTable', { x: 4.5 })],
  [false, item('constructor')],
  [false, item('tv')],
  [false, null],
  [false, item('sofa', { rot: 4 })],
  [false, item('sofa', { x: Number.NaN })],
  [false, item('armchair', { cushionColor: '#ffaa00' })],
  [false, item('sofa', { variant: 'classic' })],
  [true, item('rugRound', { variant: 'shag', accentColor: '#ffffff' })],
  [false, item('rugRound', { variant: 'galaxy' })],
  [true, item('wallArt', { imageUrl: IMAGE, imageCrop: { fit: 'cover', zoom: 4, x: -1, y: 1 } })],
  [false, item('wallArt', { imageUrl: 'https://elsewhere.example/a.png' })],
  [false, item('wallArt', { imageCrop: { fit: 'cover', zoom: 1, x: 0, y: 0 } })],
  [false, item('wallArt', { heightOffset: 1.3 })],
  [false, item('sofa', { heightOffset: 0 })],
  [true, item('photoBoard', { pins: [{ imageUrl: PHOTO, caption: 'x'.repeat(80) }, { imageUrl: IMAGE }] })],
  [false, item('photoBoard', { pins: [{ imageUrl: PHOTO, caption: 'x'.repeat(81) }] })],
  [false, item('photoBoard', { pins: [null] })],
  [false, item('photoBoard', { pins: Array.from({ length: 13 }, () => ({ imageUrl: IMAGE })) })],
  [true, item('wallLabel', { text: 'x'.repeat(40), textColor: '#000000' })],
  [false, item('wallLabel', { text: '   ' })],
  [false, item('wallLabel', { text: 'x'.repeat(41) })],
  [false, item('figTree', { planted: '2026-13-40' })],
  [false, item('sofa', { brightness: 1 })],
  [true, item('candles', { brightness: 3 })],
  [true, item('sideTable', { slots: [{ prop: 'card', imageUrl: IMAGE, label: 'x'.repeat(24) }] })],
  [false, item('sideTable', { slots: [null, null] })],
  [false, item('sideTable', { slots: [{ prop: 'mug', imageUrl: IMAGE }] })],
  [false, item('sideTable', { slots: [{ prop: 'valueOf' }] })],
])('valid: %s, for the piece %j', (isValid, piece) => {
  // The piece is listed twice to show that `item` is reported once, however many pieces are
  // invalid. It also shows that two pieces in the same place are accepted.
  expect(validateDen({ ...EMPTY, items: [piece, piece] })).toEqual(isValid ? [] : ['item']);
});

test('sorts windows by wall, and puts them on the south wall by default', () => {
  const windows = [
    { x: 2, w: 1.2 },
    { x: 0, w: 1.2, wall: 'W' },
    { x: -2, w: 1.2, wall: null },
    { x: 0, w: 1.2, wall: 'E' },
  ] as const;
  // Walls are ordered by their letters, E before S before W, and windows on one wall by rising x.
  expect(denWindows({ windows }).map(one => `${one.wall}${one.x}`)).toEqual(['E0', 'S-2', 'S2', 'W0']);
  // An empty list means no windows; only a missing one brings in the two defaults.
  expect(denWindows({ windows: [] })).toEqual([]);
  expect(denWindows({})).toHaveLength(2);
});

test('a fig tree grows one stage a week, up to stage 8', () => {
  const now = new Date(2026, 4, 21, 12);
  // `Date` carries days below 1 back into earlier months, so 365 days ago needs no special
  // handling. A negative number gives a day in the future.
  const planted = (daysAgo: number) => localDateText(new Date(2026, 4, 21 - daysAgo));
  const stages = [planted(20), planted(365), planted(-1), null, 'soon'].map(day =>
    figStage(day, now.getTime()),
  );
  // 20 days hold two full weeks, and a year is capped at 8. A day in the future, a missing one and
  // unreadable text all give 0.
  expect(stages).toEqual([2, 8, 0, 0, 0]);
});

test('the small things chosen by the owner replace all of the usual ones', () => {
  const table: DenItem = { type: 'coffeeTable', x: 0, z: 0, rot: 0 };
  expect(itemSlots(table)).toEqual([{ prop: 'bookStack', color: '#2f5a52' }, null, { prop: 'mug' }]);
  // Places that the owner's list doesn't reach become null, and don't fall back to the usual
  // things.
  expect(itemSlots({ ...table, slots: [null] })).toEqual([null, null, null]);
});

test('the pattern of a rug is a lighter shade of its colour, unless the owner picks another', () => {
  const rug: DenItem = { type: 'rugRound', x: 0, z: 0, rot: 0 };
  expect(itemTint(rug, 'accentColor')).toBe('#aa8087');
  // Black turns into 89 of 255 in each channel, about 35% of the way to white.
  expect(itemTint({ ...rug, color: '#000000' }, 'accentColor')).toBe('#595959');
  expect(itemTint({ ...rug, accentColor: '#123456' }, 'accentColor')).toBe('#123456');
  // A rug has no pot, so there is no colour to fall back on.
  expect(itemTint(rug, 'potColor')).toBeUndefined();
});
