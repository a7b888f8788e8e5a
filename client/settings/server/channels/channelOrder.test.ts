/*
 * Checks the ordering functions on one small server whose positions, types and categories disagree
 * on purpose with the array order. The moves return new arrays, so the tests can share the
 * fixtures.
 */
import { expect, test } from 'vitest';
import type { Channel, ChannelType } from '#contract/places/servers.ts';
import { channelOrder, moveCategoryStep, moveChannelStep, moveChannelToCategory } from './channelOrder.ts';

const channel = (id: string, type: ChannelType, categoryId: string | null, position: number): Channel => ({
  id,
  name: id,
  type,
  topic: null,
  categoryId,
  position,
  roomTheme: 'None',
  backgroundUrl: null,
});
/**
 * Has the highest position but still comes first, because channels without a category precede
 * every category.
 */
const sofa = channel('sofa', 'Text', null, 4);
/**
 * Position 0 is the lowest in house, but text channels come before voice channels, so fire ends up
 * last.
 */
const fire = channel('fire', 'Voice', 'house', 0);
const table = channel('table', 'Text', 'house', 2);
const shelf = channel('shelf', 'Text', 'house', 1);
/**
 * Its category isn't in the list below, so the order skips it and a move leaves its position at 3.
 */
const lost = channel('lost', 'Text', 'gone', 3);
const categories = [
  { id: 'house', name: 'House', position: 1, isBots: false },
  { id: 'garden', name: 'Garden', position: 0, isBots: false },
];
const arrangement = { channels: [sofa, fire, table, shelf, lost], categories };

test('moves a channel only among those of its type, and leaves channels of an unknown category out of the order', () => {
  expect(channelOrder(arrangement)).toEqual(['sofa', 'shelf', 'table', 'fire']);
  const moved = moveChannelStep(arrangement, table, -1);
  expect(moved?.order).toEqual(['sofa', 'table', 'shelf', 'fire']);
  expect(moved?.entries.find(({ id }) => id === 'lost')).toEqual(lost);
  // The next channel has another type.
  expect(moveChannelStep(arrangement, table, 1)).toBeUndefined();
});

test('a channel that moves to another category becomes the last one of its type', () => {
  // The moved channel sorts after table, at position 2, but still before fire, which is a voice
  // channel.
  expect(moveChannelToCategory(arrangement, sofa, 'house')?.order).toEqual([
    'shelf',
    'table',
    'sofa',
    'fire',
  ]);
  expect(moveChannelToCategory(arrangement, table, 'house')).toBeUndefined();
});

test('a category swaps positions with the previous one, and does not move beyond either end', () => {
  expect(moveCategoryStep(categories, 'house', -1)?.order).toEqual(['house', 'garden']);
  expect(moveCategoryStep(categories, 'house', 1)).toBeUndefined();
  expect(moveCategoryStep(categories, 'garden', -1)).toBeUndefined();
});

test('moving a deleted channel or category changes nothing', () => {
  // The step is 1 because a missing entry has index -1, and -1 + 1 would otherwise pick the first
  // category.
  expect(moveCategoryStep(categories, 'gone', 1)).toBeUndefined();
  expect(moveChannelStep(arrangement, channel('gone', 'Text', 'house', 0), 1)).toBeUndefined();
});
