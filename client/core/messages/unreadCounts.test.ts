/*
 * Checks how local changes and server counts are merged, on a fake clock that moves only when a
 * test advances it. `shown` plays the store, and `take` settles the request that `tellServer` left
 * open.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { type UnreadByChat, unreadCounts } from './unreadCounts.ts';

let shown: UnreadByChat;
/** Lets the server take what it is told. */
let take: () => void;
let counts: ReturnType<typeof unreadCounts>;

beforeEach(() => {
  vi.useFakeTimers();
  shown = { hall: 5, den: 2 };
  counts = unreadCounts({
    get: () => shown,
    set: unread => {
      shown = unread;
    },
    tellServer: () =>
      new Promise(resolve => {
        take = resolve;
      }),
  });
});
afterEach(() => vi.useRealTimers());

test('a chat that was read does not count again because the server hears of it late', async () => {
  const reading = counts.markSeen('hall', 7);
  vi.advanceTimersByTime(1_000);
  counts.raise('hall');
  vi.advanceTimersByTime(1_000);
  counts.takeOver({ hall: 6, den: 3 }, performance.now(), null);
  // The server hasn't confirmed yet that `hall` was read, so the local 1 wins over its 6.
  expect(shown).toEqual({ hall: 1, den: 3 });

  take();
  await reading;
  // Counts requested at the very time of the confirmation would still be overruled, so the clock
  // has to move on first.
  vi.advanceTimersByTime(1);
  counts.takeOver({ hall: 4 }, performance.now(), null);
  expect(shown).toEqual({ hall: 4 });
});

test('messages marked unread stay so, whatever the server counted before', async () => {
  const askedAt = performance.now();
  const marking = counts.markUnread('den', 4, 3);
  take();
  await marking;
  counts.takeOver({ hall: 5 }, askedAt, null);
  expect(shown).toEqual({ hall: 5, den: 3 });
});

test('counts that are as they were stay the same object', () => {
  const before = shown;
  counts.takeOver({ hall: 5, den: 2 }, performance.now(), null);
  // `toBe` checks identity: equal counts must not give the store a new object.
  expect(shown).toBe(before);
});
