/*
 * Checks that search and name match once both are folded the same way.
 */
import { expect, test } from 'vitest';
import { createTextFilter } from './foldText.ts';

// `ẞ` has to become lower case before the table can turn it into `ss`.
test.each([
  ['ip', 'İpek'],
  ['ışık', 'IŞIK'],
  ['isik', 'Işık'],
  ['jose', 'José García'],
  ['e\u0301', 'é'],
  ['é', 'e\u0301'],
  ['strasse', 'Große Straße'],
  ['STRAẞE', 'strasse'],
  ['soren', 'Søren'],
  ['lukasz', 'ŁUKASZ'],
  ['ΝΙΚΟΣ', 'Νικόσαυρος'],
  ['елка', 'Ёлка'],
  ['नीलम', 'नीलम शर्मा'],
  ['กิต', 'กิตติ'],
  ['ユキ', 'ﾕｷ'],
  ['🎲', 'games 🎲'],
  [' maya ', 'MAYA'],
  ['@maya', 'Maya'],
  ['#the sofa', 'the-sofa'],
  ['the-sofa', 'The Sofa'],
])('the search %j finds %j', (search, name) => {
  expect(createTextFilter(search)(name)).toBe(true);
});

test('letters that differ in more than an accent stay different', () => {
  // The vowel sign lies outside the range of removed accents, so it still counts.
  expect(createTextFilter('नलम')('नीलम')).toBe(false);
  expect(createTextFilter('zoe')('Zora', 'Joe')).toBe(false);
});
