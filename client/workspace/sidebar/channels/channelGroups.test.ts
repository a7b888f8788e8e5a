/*
 * Checks how `getChannelGroups` sorts, searches and handles missing categories. One fixed set of
 * channels and categories serves all the tests, and `listed` turns each group into a line of text,
 * so an expected result reads like the sidebar.
 */
import { expect, test } from 'vitest';
import type { Channel, ChannelCategory } from '#contract/places/servers.ts';
import { getChannelGroups } from './channelGroups.ts';

/**
 * The id is the same as the name, so names must differ within the list.
 */
const channel = (name: string, position: number, categoryId: string | null = null): Channel => ({
  id: name,
  name,
  // In this test, voice channels have names in capitals.
  type: name === name.toUpperCase() ? 'Voice' : 'Text',
  topic: null,
  categoryId,
  position,
  roomTheme: 'None',
  backgroundUrl: null,
});
const category = (id: string, position: number, isBots = false): ChannelCategory => ({
  id,
  name: `The ${id}`,
  position,
  isBots,
});

/**
 * 'roses' has position 9 and 'SHED' has 0, yet 'roses' is expected first, because the type of a
 * channel counts before its position.
 */
const channels = [
  channel('PORCH', 0),
  channel('sofa', 2),
  channel('kitchen', 1),
  channel('SHED', 0, 'garden'),
  channel('roses', 9, 'garden'),
  channel('deals', 0, 'bots'),
];
/**
 * 'bots' has the lowest position and must still come last.
 */
const categories = [category('bots', 0, true), category('garden', 5), category('attic', 6)];

/**
 * A group without channels becomes its label alone, such as 'The attic'.
 */
const listed = (search = '', known = categories) =>
  getChannelGroups(channels, known, search).map(({ label, channels: inside }) =>
    [label, ...inside.map(({ name }) => name)].join(' '),
  );

test('lists text channels before voice channels, and bots last', () => {
  expect(listed()).toEqual([
    'Conversations kitchen sofa',
    'Hang out PORCH',
    'The garden roses SHED',
    'The attic',
    'The bots deals',
  ]);
});

test('a search hides groups without a match', () => {
  // Spaces around the search and the case of its letters make no difference.
  expect(listed(' SH ')).toEqual(['The garden SHED']);
  expect(listed('cellar')).toEqual([]);
});

test('lists channels even if their category could not be loaded', () => {
  // 'PORCH' and 'SHED' both have position 0, so they keep the order of the list above.
  expect(listed('', [])).toEqual(['Conversations deals kitchen sofa roses', 'Hang out PORCH SHED']);
});
