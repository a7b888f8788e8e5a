// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { toggleFullscreen } from './fullscreen.ts';

// The simulated page has nothing in full screen, so this gets past the exit branch.
test('toggling full screen returns false if the browser does not support it', () => {
  expect(toggleFullscreen(document.body)).toBe(false);
});
