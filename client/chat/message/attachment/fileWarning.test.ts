/*
 * Checks getFileWarning row by row. In the second, .PDF matches .pdf in lower case and the query
 * is ignored, so only the host remains.
 */
import { expect, test } from 'vitest';
import { getFileWarning } from './fileWarning.ts';

test.each([
  ['holiday.pdf', 'https://evil.example/malware.exe', '.exe from evil.example'],
  ['holiday.pdf', 'https://evil.example/a.PDF?x=.exe', 'from evil.example'],
  ['holiday.pdf', '/api/uploads/4f.exe', '.exe'],
  ['notes.tar.GZ', '/api/uploads/4f.gz', ''],
  ['README', '/api/uploads/4f.bin', ''],
])('the warning for %s at %s is %j', (name, url, behind) => {
  expect(getFileWarning(name, url)).toBe(behind);
});
