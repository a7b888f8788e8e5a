/*
 * Checks both sides of the cleaning: invisible characters survive where a script or an emoji needs
 * them, and disappear elsewhere.
 */
import { expect, test } from 'vitest';
import { cleanName } from './cleanName.ts';

test.each([
  'Maya O’Neill-Smith',
  'Jürgen Groß',
  'İpek Işık',
  'محمد',
  'علی\u200cرضا',
  'נֹעַם',
  'क्\u200dषितिज नीलम',
  'กิตติ',
  'ユキ・田中',
  '민지',
  'Zoë 🦊',
  '❤️\u200d🔥 👩🏽\u200d🚀 🏳️\u200d🌈 1️⃣',
  '\u{1f3f4}\u{e0067}\u{e0062}\u{e0065}\u{e006e}\u{e0067}\u{e007f}',
  'holiday (2).tar.gz',
])('the name %s stays as it was typed', name => {
  expect(cleanName(name)).toBe(name);
});

test.each([
  ['photo\u202egnp.exe', 'photognp.exe'],
  ['Noor\u202e', 'Noor'],
  ['\u2067Maya\u2069\u200f', 'Maya'],
  ['Maya\u200b', 'Maya'],
  ['Ma\u200dya', 'Maya'],
  ['Maya\ufe0f', 'Maya'],
  ['Maya\u{e0041}', 'Maya'],
  ['Kofi\u200c 7\u200c7', 'Kofi 77'],
  ['محمد\u200c', 'محمد'],
  [' Maya ', 'Maya'],
  ['\u200b \u200b', ''],
  ['\u200d\u200d\u200d', ''],
  ['\u2800\u3164', ''],
])('the name %j becomes %j', (name, clean) => {
  expect(cleanName(name)).toBe(clean);
});
