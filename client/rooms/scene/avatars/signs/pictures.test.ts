/*
 * Checks how `breakLines` wraps text, with a measure that counts each letter as one, so the limit
 * is ten characters.
 */
import { expect, test } from 'vitest';
import { breakLines } from './pictures.ts';

const letters = (line: string) => line.length;

test.each([
  { text: 'Who wants to play?', lines: ['Who wants', 'to play?'] },
  { text: 'a incomprehensibilities b', lines: ['a', 'incomprehensibilities', 'b'] },
  { text: '  two \n words  ', lines: ['two words'] },
  { text: ' ', lines: [] },
])('breaks "$text" at its spaces', ({ text, lines }) => {
  expect(breakLines(text, letters, 10)).toEqual(lines);
});
