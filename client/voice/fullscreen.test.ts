// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { toggleFullscreen } from './fullscreen.ts';

test('without a fullscreen interface nothing is promised', () => {
  expect(toggleFullscreen(document.body)).toBe(false);
});
