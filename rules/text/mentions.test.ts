/*
 * Checks who a message addresses: names are compared whole after folding, and deal posts need both
 * the right author and the right start.
 */
import { expect, test } from 'vitest';
import { isDealPost, isMentioned } from './mentions.ts';

const maya = { userName: 'Maya_K', displayName: 'Zoë' };

// A Latin letter or digit before the `@` rules out a mention, as in `12@zoe`. A Latin name stops
// at the Chinese text after it, so `maya_k` still matches.
test.each([
  ['hi @maya_k!', true],
  ['@ZOË look', true],
  ['@EVERYONE dinner', true],
  ['maya_k is late', false],
  ['@maya is someone else', false],
  ['write to me@maya_kitchen.org', false],
  ['write to anna@zoe.example', false],
  ['call 12@zoe', false],
  ['@zoe, @zoe!', true],
  ['@Zoe\u0308 is here', true],
  ['你好@maya_k你好', true],
])('"%s" mentions Maya: %s', (content, expected) => {
  expect(isMentioned(content, maya)).toBe(expected);
});

test.each([
  ['नीलम', 'नमस्ते @नीलम!'],
  ['علی\u200cرضا', 'سلام @علی\u200cرضا،'],
  ['กิตติ', '@กิตติ'],
  ['민지', '@민지 안녕'],
  ['İpek', '@ipek'],
  ['Straße7', '@STRASSE7'],
])('%s is mentioned in "%s"', (displayName, content) => {
  expect(isMentioned(content, { userName: 'somebody', displayName })).toBe(true);
});

test('only posts of the system bot that start with a store count as deals', () => {
  const bot = 'd7b1f3a2-0d10-4a00-8000-5e0000000f00';
  const deal = (authorId: string, content: string) => isDealPost({ authorId, content });
  expect(deal(bot, '@Steam Portal is free')).toBe(true);
  // The store's name must end at a word boundary, and `steamy` continues it.
  expect(deal(bot, '@steamy windows')).toBe(false);
  expect(deal(bot, 'now on @steam')).toBe(false);
  expect(deal('maya', '@steam Portal is free')).toBe(false);
});
