/*
 * Checks `mergePhotos` with a table of cases on a den with a single board. Each row holds a title
 * and four photo lists in the order begun, current, draft and expected result, and `denWith` turns
 * each list into a den.
 */
import { expect, test } from 'vitest';
import type { DenLayout, PhotoPin } from '#contract/places/denLayout.ts';
import { defaultDen } from '#rules/den/presets.ts';
import { mergePhotos } from './mergePhotos.ts';

/** A den with one board, and photos written as `address:caption`. */
const denWith = (photos: string): DenLayout => ({
  ...defaultDen(),
  items: [{ type: 'photoBoard', x: 0, z: 0, rot: 0, pins: photos.split(' ').filter(Boolean).map(pinOf) }],
});
/**
 * `a:old` becomes the URL `a` with the caption `old`, while a bare `a` gets an empty caption
 * rather than none.
 */
function pinOf(photo: string): PhotoPin {
  const [imageUrl = '', caption = ''] = photo.split(':');
  return { imageUrl, caption };
}

test.each([
  ['a photo that a visitor took meanwhile', 'a', 'a b', 'a', 'a b'],
  ['one that its author took down meanwhile', 'a b', 'a', 'a b', 'a'],
  ['one that the owner took down', 'a b', 'a b', 'a', 'a'],
  ['one that the owner has just brought', 'a', 'a', 'a b', 'a b'],
  ['the order that the owner chose', 'a b', 'a b c', 'b a', 'b a c'],
  ['a caption that its author wrote meanwhile', 'a:old', 'a:new', 'a:old', 'a:new'],
  ['a caption that the owner wrote', 'a:old', 'a:new', 'a:mine', 'a:mine'],
  ['an order that was chosen elsewhere', 'a b c', 'c a b d', 'a b c e', 'c a b e d'],
])('%s', (_, begun, current, draft, saved) => {
  // The rows list the draft third, but `mergePhotos` takes it first.
  expect(mergePhotos(denWith(draft), denWith(begun), denWith(current)).den).toEqual(denWith(saved));
});
