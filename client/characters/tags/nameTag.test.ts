/*
 * Paints name tags in a real page and checks their size and colour. The code given to `evaluate`
 * runs in that page and can't use this module's imports, so the page puts `renderNameTag` on
 * `window`, and here only its type is declared.
 */
import { expect, test } from 'vitest';
import { openRealPage } from '../../../tools/realPage.ts';
import type { renderNameTag as Render } from './nameTag.ts';

declare const renderNameTag: typeof Render;

const real = openRealPage(`
  import { renderNameTag } from '/characters/tags/nameTag.ts';
  Object.assign(window, { renderNameTag });
`);

/** Returns the size of a tag, and the colour in the middle of the pill's right end. */
const paintTag = (name: string, appearance?: unknown) =>
  real.page.evaluate(
    ([text, look]) => {
      const { canvas, aspect, pillShare } = renderNameTag(String(text), look);
      const end = canvas.getContext('2d')?.getImageData(canvas.width - 6, 30, 1, 1).data ?? [];
      return { width: canvas.width, height: canvas.height, aspect, pillShare, end: [...end].slice(0, 3) };
    },
    [name, appearance],
  );

test('a tag grows with its text, and its pill keeps its height when there is a title below', async () => {
  // The smallest pill is 80 by 52 pixels, and a margin of 4 on each side makes 88 by 60. A title
  // adds 30 to the height.
  expect(await paintTag('')).toMatchObject({ width: 88, height: 60, aspect: 88 / 60, pillShare: 1 });
  const plain = await paintTag('Al');
  const titled = await paintTag('Al', { title: 10, tagEmoji: 3 });
  expect(titled).toMatchObject({ height: 90, pillShare: 60 / 90 });
  expect(titled.width).toBeGreaterThan(plain.width + 40);
});

test('a gradient ends in a darker colour, and an invalid colour is replaced by the default', async () => {
  // A precision of -1 allows each channel to differ by less than 5.
  const near = (color: readonly number[]) => color.map(channel => expect.closeTo(channel, -1));
  expect((await paintTag('Ada', { tagStyle: 1 })).end).toEqual(near([68, 59, 140]));
  for (const tagStyle of [0, 1, 2, 3, 4])
    expect(await paintTag('Ada', { tagStyle, tagColor: 'no colour' })).toEqual(
      await paintTag('Ada', { tagStyle }),
    );
});
