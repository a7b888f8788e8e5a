// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { toggleFullscreen } from './fullscreen.ts';

test('returns false if the browser does not support full screen', () => {
  expect(toggleFullscreen(document.body)).toBe(false);
});
