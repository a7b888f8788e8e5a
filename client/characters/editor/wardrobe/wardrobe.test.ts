// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { addOutfit, loadWardrobe, saveWardrobe, WARDROBE_KEY, type WardrobeOutfit } from './wardrobe.ts';

const CODE = 'QRV1.e30';

test('loads a stored wardrobe without its invalid outfits', () => {
  expect(loadWardrobe()).toEqual([]);
  const good = { name: 'Saturday', code: CODE };
  // Three invalid entries come before seven good ones. Six good ones are left only if filtering
  // happens before the cut to six; the other way round, three would remain.
  const stored = [{ name: 'Old', code: 'OLD1.e30' }, null, { name: 3, code: CODE }, ...Array(7).fill(good)];
  localStorage.setItem(WARDROBE_KEY, JSON.stringify(stored));
  expect(loadWardrobe()).toEqual(Array(6).fill(good));
});

test('keeps at most six outfits, and names those without a name', () => {
  let outfits: readonly WardrobeOutfit[] = [];
  // The two blank names are numbered by their place, 3 and 4. The seventh name finds the wardrobe
  // full and is dropped.
  for (const name of [' Soup duty ', 'An outfit for long evenings', '', ' ', '5', '6', '7'])
    outfits = addOutfit(outfits, name, CODE);
  saveWardrobe(outfits);
  expect(loadWardrobe().map(({ name }) => name)).toEqual([
    'Soup duty',
    'An outfit for long eveni',
    'Outfit 3',
    'Outfit 4',
    '5',
    '6',
  ]);
});
