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
])('%s survives being taken apart and put together', hex => expect(toHex(toHsv(hex))).toBe(hex));

test.each([
  ['FF8552', '#ff8552'],
  [' #abc ', '#aabbcc'],
  ['#ff85', undefined],
  ['red', undefined],
])('a typed %j is read as %s', (typed, color) => expect(readHex(typed)).toBe(color));
