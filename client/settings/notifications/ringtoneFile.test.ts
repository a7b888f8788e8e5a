/*
 * Checks the exact size limit of a ringtone and the name made from its file.
 */
import { expect, test } from 'vitest';
import { getRingtoneName, getRingtoneSizeError } from './ringtoneFile.ts';

test('refuses a ringtone of more than a megabyte', () => {
  expect(getRingtoneSizeError(1_048_576)).toBeNull();
  expect(getRingtoneSizeError(1_048_577)).toBe('File is 1.0 MB — the max is 1 MB.');
});

// Only the last extension goes, a name with nothing left gets the fallback, and 80 letters are cut
// to 64.
test.each([
  ['porch.door.mp3', 'porch.door'],
  ['.mp3', 'Custom ringtone'],
  [`${'a'.repeat(80)}.ogg`, 'a'.repeat(64)],
])('the ringtone from the file %s is called "%s"', (file, name) => {
  expect(getRingtoneName(file)).toBe(name);
});
