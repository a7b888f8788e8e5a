import { expect, test } from 'vitest';
import { type ShareWish, shareToShow } from './shareToShow.ts';
import { tvBoxPlace } from './tvBoxPlace.ts';

const view = { width: 1000, height: 700 };
const content = { width: 200, height: 46 };
const chat = { left: 16, right: 346, top: 500 };

test.each([
  ['under the screen', { x: 600, y: 300 }, content, { left: 500, top: 300 }],
  ['never under the header', { x: 600, y: 10 }, content, { left: 500, top: 88 }],
  ['never under the bar', { x: 600, y: 690 }, content, { left: 500, top: 546 }],
  ['never outside', { x: 990, y: 300 }, content, { left: 792, top: 300 }],
  ['above the chat', { x: 100, y: 690 }, content, { left: 8, top: 444 }],
  ['as high as there is room', { x: 700, y: 300 }, { width: 500, height: 900 }, { top: 88, maxHeight: 504 }],
])('the controls of the television stand %s', (_, anchor, size, place) => {
  expect(tvBoxPlace(anchor, { view, content: size, chat })).toMatchObject(place);
});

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
