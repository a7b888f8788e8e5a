/*
 * Checks which items `findItems` returns for a query and in what order, using a small list of
 * made-up channels.
 */
import { expect, test } from 'vitest';
import { findItems, type SwitcherItem } from './switcherItems.ts';

const channel = (label: string, detail = 'The Back Porch', unread = 0): SwitcherItem => ({
  key: label,
  kind: 'channel',
  label,
  detail,
  unread,
  target: { type: 'channel' },
});

// For `gen`, `general` scores 0, `off-general` 1, `agenda` 2 and `green-night` 3, as it only has
// the letters in this order. An empty query scores 0 everywhere, so `cellar` leads with its 2
// unread messages and the others keep their order.
test.each([
  [
    'ranks matches closer to the start of a word first',
    ' Gen',
    ['general', 'off-general', 'agenda', 'green-night'],
  ],
  ['finds channels by the name of their server, after all others', 'night', ['green-night', 'cellar']],
  [
    'lists unread channels first if nothing is typed',
    '',
    ['cellar', 'green-night', 'agenda', 'off-general', 'general'],
  ],
  ['finds nothing if nothing matches', 'attic', []],
  ['finds a name written as one word by its parts', 'agen da', ['agenda']],
])('%s', (_, query, expected) => {
  const items = [
    channel('green-night'),
    channel('agenda'),
    channel('off-general'),
    channel('general'),
    channel('cellar', 'Night owls', 2),
  ];
  expect(findItems(items, query).map(({ label }) => label)).toEqual(expected);
});

// Unread messages only decide between equal scores, so 3 of them don't lift `other-sofas` above
// the better match.
test('finds “the-sofa” for “#the sofa”, before channels that only contain the letters', () => {
  const items = [channel('other-sofas', '', 3), channel('the-sofa')];
  expect(findItems(items, '#the sofa').map(({ label }) => label)).toEqual(['the-sofa', 'other-sofas']);
});
