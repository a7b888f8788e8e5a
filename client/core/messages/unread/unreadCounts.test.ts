import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { createUnreadCounts, type ReadMark, type UnreadByChat } from './unreadCounts.ts';

let shown: UnreadByChat;
/** Lets the server take what it is told. */
let take: () => void;
let counts: ReturnType<typeof createUnreadCounts>;

const notifyServer = vi.fn<(chatId: string, mark: ReadMark) => Promise<void>>();

beforeEach(() => {
  vi.useFakeTimers();
  notifyServer.mockReset().mockImplementation(
    () =>
      new Promise(resolve => {
        take = resolve;
      }),
  );
  shown = { hall: 5, den: 2 };
  counts = createUnreadCounts({
    news: 'channelRead',
    get: () => shown,
    set: unread => {
      shown = unread;
    },
    notifyServer,
    showsNewest: () => true,
  });
});
afterEach(() => vi.useRealTimers());

test('a chat that was read does not count again because the server hears of it late', async () => {
  const reading = counts.markSeen('hall', 7);
  vi.advanceTimersByTime(1_000);
  counts.raise('hall');
  vi.advanceTimersByTime(1_000);
  counts.takeOver({ hall: 6, den: 3 }, performance.now(), null);
  expect(shown).toEqual({ hall: 1, den: 3 });

  take();
  await reading;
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
  expect(shown).toBe(before);
});

test('a lost read mark is sent again, without messages that came later', async () => {
  notifyServer.mockRejectedValueOnce(new Error('offline'));
  await counts.markSeen('hall', 7);
  counts.raise('hall');
  vi.advanceTimersByTime(1_000);
  expect(counts.takeOver({ hall: 6 }, performance.now(), null)).toBe(false);
  expect(notifyServer.mock.calls).toEqual([
    ['hall', { messageId: 7 }],
    ['hall', { messageId: 7 }],
  ]);
  expect(shown.hall).toBe(1);
});

test('a chat that was marked unread stays so while more arrives there, until one comes back to it', async () => {
  void counts.markUnread('den', 4, 3);
  void counts.readAlong('den', 9);
  void counts.readOn('den', 9);
  expect(shown.den).toBe(4);
  void counts.markSeen('den', 9);
  void counts.readAlong('den', 10);
  expect(shown.den).toBe(0);
});

test('what is marked unread on another device stays so, though the chat is on screen here', async () => {
  notifyServer.mockResolvedValue();
  const seen = { id: 'den', newest: 9 };
  await counts.markSeen('den', 8);
  vi.advanceTimersByTime(1_000);
  counts.takeOver({ den: 1 }, performance.now(), seen);
  await vi.advanceTimersByTimeAsync(1_000);
  counts.takeOver({ den: 2 }, performance.now(), seen);
  expect(notifyServer.mock.calls).toEqual([
    ['den', { messageId: 8 }],
    ['den', { messageId: 9 }],
  ]);
});
