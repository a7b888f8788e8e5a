/*
 * Matches one photo, given only by name and type, against wildcard, exact and extension lists.
 */
import { expect, test } from 'vitest';
import { isAccepted } from './acceptedFiles.ts';

/**
 * The upper-case ending must still match ".jpg".
 */
const photo = { name: 'Porch.JPG', type: 'image/jpeg' };

test.each([
  [undefined, true],
  ['image/*', true],
  ['image/png, image/jpeg', true],
  ['.png,.jpg', true],
  ['image/png', false],
  ['audio/*,.mp3', false],
])('a file input that accepts "%s" accepts a photo: %s', (accept, fits) =>
  expect(isAccepted(photo, accept)).toBe(fits),
);
