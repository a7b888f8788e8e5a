/*
 * Checks the order and wording of the mascot's lines, and the counting of quick clicks. Both are
 * plain functions that get the hour, the tip and the click times as arguments, so no clock or
 * rendering is needed.
 */
import { expect, test } from 'vitest';
import { homeBubbleLines } from './bubbleLines.ts';
import { createClickCounter } from './clickCounter.ts';

/**
 * No news at all, and hour 4 is still 'Good night'.
 */
const quiet = { onlineFriends: 0, hour: 4, name: 'Sam' };

test('the mascot starts with the news, and always has something to say', () => {
  const room = { server: 'The Back Porch', channel: 'Fireplace', theme: 'Campfire', count: 4 };
  const busy = {
    onlineFriends: 1,
    dm: { from: 'Maya', count: 2 },
    room,
    visitors: { name: 'Theo', count: 3 },
    highlight: { name: 'Ines' },
  };
  // Appends the action in brackets, so that one comparison covers text and button. The fixed tip
  // index keeps the last line the same.
  const texts = (facts: Parameters<typeof homeBubbleLines>[0]) =>
    homeBubbleLines(facts, 5).map(({ text, action }) => (action ? `${text} [${action}]` : text));
  expect(texts({ ...quiet, ...busy })).toEqual([
    'Maya sent you 2 messages 💬 [dm]',
    'The Back Porch has 4 people in Campfire. Join them? [join]',
    'Theo and 2 more are in your room 🏡 [room]',
    'Ines just redecorated their room 🛋️',
    'Good night, Sam!',
    '1 friend is online 🟢',
    'Click me for a surprise 🎉',
  ]);
  expect(texts(quiet)).toEqual([
    'Good night, Sam!',
    'No friends online yet. Invite someone? 💌',
    'Click me for a surprise 🎉',
  ]);
  // Counts of 1 need the singular wording, and without a theme the name of the channel is used.
  const single = {
    dm: { from: 'Maya', count: 1 },
    room: { ...room, theme: undefined, count: 1 },
    visitors: { name: 'Theo', count: 1 },
  };
  expect(texts({ ...quiet, ...single }).slice(0, 3)).toEqual([
    'Maya sent you a message 💬 [dm]',
    'The Back Porch has 1 person in Fireplace. Join them? [join]',
    'Theo is in your room 🏡 [room]',
  ]);
});

test('the fifth quick click triggers the secret move, and counting starts again', () => {
  const click = createClickCounter();
  const clicksAt = (times: readonly number[]) => times.map(click).indexOf(true);
  // At 2800 the click at 0 has left the window of 2500 ms, so just four clicks count.
  expect(clicksAt([0, 700, 1400, 2100, 2800])).toBe(-1);
  expect(clicksAt([9000, 9100, 9200, 9300, 9400, 9500, 9600, 9700, 9800])).toBe(4);
});
