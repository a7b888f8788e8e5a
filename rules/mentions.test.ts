import { expect, test } from 'vitest';
import { isDealPost, mentions } from './mentions.ts';

const maya = { userName: 'Maya_K', displayName: 'Zoë' };

test.each([
  ['hi @maya_k!', true],
  ['@ZOË look', true],
  ['@EVERYONE dinner', true],
  ['maya_k is late', false],
  ['@maya is someone else', false],
  ['write to me@maya_kitchen.org', false],
])('"%s" mentions her: %s', (content, expected) => {
  expect(mentions(content, maya)).toBe(expected);
});

test('only the system bot posts deals, and only those that begin with a store', () => {
  const bot = 'd7b1f3a2-0d10-4a00-8000-5e0000000f00';
  const deal = (authorId: string, content: string) => isDealPost({ authorId, content });
  expect(deal(bot, '@Steam Portal is free')).toBe(true);
  expect(deal(bot, '@steamy windows')).toBe(false);
  expect(deal(bot, 'now on @steam')).toBe(false);
  expect(deal('maya', '@steam Portal is free')).toBe(false);
});
