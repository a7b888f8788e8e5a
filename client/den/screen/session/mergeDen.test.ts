/*
 * Checks the three-way merge of a den with a table of cases, and photos without a place in a test
 * of their own. Each case lays `mine` and `theirs` over the same `ORIGINAL`, passes the results as
 * draft and current den, and expects `ORIGINAL` with `merged` laid over it.
 */
import { expect, test } from 'vitest';
import type { DenItem, DenLayout } from '#contract/places/denLayout.ts';
import { defaultDen } from '#rules/den/presets.ts';
import { mergeDen } from './mergeDen.ts';

const piece = (type: DenItem['type'], x = 0): DenItem => ({ type, x, z: 0, rot: 0 });
const board = (...photos: readonly string[]): DenItem => ({
  ...piece('photoBoard'),
  pins: photos.map(imageUrl => ({ imageUrl })),
});
const ORIGINAL: DenLayout = { ...defaultDen(), wall: '#111111', items: [piece('sofa'), board('a')] };

type Change = Partial<DenLayout>;
/**
 * `replaces` is true only where both sides changed the furniture and ended up with different
 * arrangements. Equal arrangements lose nothing, so the last case expects false. Pins don't count
 * as furniture, which is why a new photo and a moved sofa can both survive.
 */
const cases: readonly (readonly [
  what: string,
  mine: Change,
  theirs: Change,
  merged: Change,
  replaces: boolean,
])[] = [
  ['two colours', { wall: '#222222' }, { floor: '#333333' }, { wall: '#222222', floor: '#333333' }, false],
  ['two changes of the same colour', { wall: '#222222' }, { wall: '#333333' }, { wall: '#222222' }, false],
  [
    'a colour, and furniture that was moved in another window',
    { wall: '#222222' },
    { size: 14, items: [piece('sofa', 6)] },
    { wall: '#222222', size: 14, items: [piece('sofa', 6)] },
    false,
  ],
  [
    'furniture, and a photo that a friend added',
    { items: [piece('sofa', 3), board('a')] },
    { items: [piece('sofa'), board('a', 'b')] },
    { items: [piece('sofa', 3), board('a', 'b')] },
    false,
  ],
  [
    'a photo, and furniture that was moved in another window',
    { items: [piece('sofa'), board('a', 'b')] },
    { items: [piece('sofa', 3), board('a')] },
    { items: [piece('sofa', 3), board('a', 'b')] },
    false,
  ],
  [
    'two changes of the furniture',
    { items: [piece('sofa', 3)] },
    { size: 14, items: [piece('bed', 5)] },
    { items: [piece('sofa', 3)] },
    true,
  ],
  [
    'the same change twice, because the response to the first save got lost',
    { items: [piece('sofa', 3)] },
    { items: [piece('sofa', 3)] },
    { items: [piece('sofa', 3)] },
    false,
  ],
];
test.each(cases)('merges %s', (_, mine, theirs, merged, replaces) => {
  expect(mergeDen({ ...ORIGINAL, ...mine }, ORIGINAL, { ...ORIGINAL, ...theirs })).toEqual({
    den: { ...ORIGINAL, ...merged },
    replaces,
    left: [],
  });
});

// The draft has dropped its only board. Photo 'a' was in the original, so its absence counts as
// the owner's removal; 'b' is new and has nowhere to go, so it alone is reported.
test('reports a photo that no board has room for', () => {
  const current = { ...ORIGINAL, items: [piece('sofa'), board('a', 'b')] };
  const { left } = mergeDen({ ...ORIGINAL, items: [piece('sofa')] }, ORIGINAL, current);
  expect(left).toEqual([{ imageUrl: 'b' }]);
});
