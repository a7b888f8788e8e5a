/*
 * Checks the page search against the real list of settings tabs, so renaming a tab can break these
 * expectations.
 */
import { expect, test } from 'vitest';
import { SETTINGS_TABS } from '../settingsTabs.ts';
import { searchPages } from './searchPages.ts';

// The last row is a heading, not a label, so it finds nothing.
test.each<[string, Record<string, readonly string[]>]>([
  [' VOICE ', { 'App Settings': ['Voice & Video'] }],
  ['er', { 'User Settings': ['3D Character'], 'App Settings': ['Performance'] }],
  ['app settings', {}],
])('a search for "%s" only looks at the names of pages', (words, found) => {
  const groups = searchPages(SETTINGS_TABS, words).map(({ name, items }) => [
    name,
    items.map(item => item.label),
  ]);
  expect(Object.fromEntries(groups)).toEqual(found);
});

// Also fails if tabs of one group aren't next to each other in the list.
test('a search for spaces finds every page', () => {
  expect(searchPages(SETTINGS_TABS, '  ').flatMap(({ items }) => items)).toEqual(SETTINGS_TABS);
});
