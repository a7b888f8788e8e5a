import { expect, test } from 'vitest';
import { findPlaces, type SwitcherItem } from './switcherItems.ts';

const channel = (label: string, detail = 'The Back Porch', unread = 0): SwitcherItem => ({
  key: label,
  kind: 'channel',
  label,
  detail,
  unread,
  target: { type: 'channel' },
});

test.each([
  [
    'the nearer to the start of a word, the better',
    ' Gen',
    ['general', 'off-general', 'agenda', 'green-night'],
  ],
  ["a server's name finds its channels, last of all", 'night', ['green-night', 'cellar']],
  [
    'without a query, what is unread comes first',
    '',
    ['cellar', 'green-night', 'agenda', 'off-general', 'general'],
  ],
  ['what fits nowhere is left out', 'attic', []],
  ['a name written as one word is found by its words', 'agen da', ['agenda']],
])('%s', (_, query, expected) => {
  const items = [
    channel('green-night'),
    channel('agenda'),
    channel('off-general'),
    channel('general'),
    channel('cellar', 'Night owls', 2),
  ];
  expect(findPlaces(items, query).map(({ label }) => label)).toEqual(expected);
});

test('a channel is found by its name as one says it, before those that only have its letters', () => {
  const items = [channel('other-sofas', '', 3), channel('the-sofa')];
  expect(findPlaces(items, '#the sofa').map(({ label }) => label)).toEqual(['the-sofa', 'other-sofas']);
});
