import { expect, test } from 'vitest';
import { type ShareWish, shareToShow } from './shareToShow.ts';

const nothing: ShareWish = { picked: null, shown: null, off: null };
const shares = (...ids: readonly string[]) => ids.map(id => ({ id }));

test.each([
  ['the first one comes by itself', ['own', 'ines'], nothing, 'own'],
  ['what is on stays on when somebody else shares too', ['own', 'ines'], { shown: 'ines' }, 'ines'],
  ['what was picked comes', ['own', 'ines'], { picked: 'ines' }, 'ines'],
  ['what was taken off stays off', ['ines'], { off: 'ines' }, undefined],
  ['the next one comes when that ends', ['theo'], { off: 'ines' }, 'theo'],
  ['nothing is shared', [], { shown: 'ines' }, undefined],
])('of the shared screens, %s', (_, ids, wish, shown) => {
  expect(shareToShow(shares(...ids), { ...nothing, ...wish })?.id).toBe(shown);
});
