/*
 * Checks how photos are merged by writing dens as short strings, one photo per word, and comparing
 * the merged den with the expected one.
 */
import { expect, test } from 'vitest';
import type { DenLayout, PhotoPin } from '#contract/places/denLayout.ts';
import { defaultDen } from '#rules/den/presets.ts';
import { mergePhotos } from './mergePhotos.ts';

/** Creates a den with one board. Photos are written as `url:caption`. */
const denWith = (photos: string): DenLayout => ({
  ...defaultDen(),
  items: [{ type: 'photoBoard', x: 0, z: 0, rot: 0, pins: photos.split(' ').filter(Boolean).map(pinOf) }],
});
function pinOf(photo: string): PhotoPin {
  const [imageUrl = '', caption = ''] = photo.split(':');
  return { imageUrl, caption };
}

// The columns after the name are original, current, draft and result. In the last row the owner
// kept the order, so a, b and c are sorted as in the current den while e stays fourth: 'c a b e'.
// The new d is then pinned at the end.
test.each([
  ['a photo that a visitor added in the meantime', 'a', 'a b', 'a', 'a b'],
  ['a photo removed if its author removed it in the meantime', 'a b', 'a', 'a b', 'a'],
  ['a photo removed if the owner removed it', 'a b', 'a b', 'a', 'a'],
  ['a photo that the owner has just added', 'a', 'a', 'a b', 'a b'],
  ['the order that the owner chose', 'a b', 'a b c', 'b a', 'b a c'],
  ['a caption that its author changed in the meantime', 'a:old', 'a:new', 'a:old', 'a:new'],
  ['a caption that the owner wrote', 'a:old', 'a:new', 'a:mine', 'a:mine'],
  ['an order that was chosen in another window', 'a b c', 'c a b d', 'a b c e', 'c a b e d'],
])('keeps %s', (_, original, current, draft, saved) => {
  expect(mergePhotos(denWith(draft), denWith(original), denWith(current)).den).toEqual(denWith(saved));
});
