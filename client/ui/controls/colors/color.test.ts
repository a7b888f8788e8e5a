/*
 * Checks that hex colours survive the conversion to HSV and back, greys included, and that typed
 * codes are normalised or rejected.
 */
import { expect, test } from 'vitest';
import { readHex, toHex, toHsv } from './color.ts';

test.each([
  '#ff8552',
  '#6d5cff',
  '#3ba55d',
  '#e23b9a',
  '#3bc9e2',
  '#000000',
  '#808080',
  '#ffffff',
  '#00ff01',
])('%s stays the same when converted to HSV and back', hex => expect(toHex(toHsv(hex))).toBe(hex));

test.each([
  ['FF8552', '#ff8552'],
  [' #abc ', '#aabbcc'],
  ['#ff85', undefined],
  ['red', undefined],
])('parses %j as %s', (typed, color) => expect(readHex(typed)).toBe(color));
