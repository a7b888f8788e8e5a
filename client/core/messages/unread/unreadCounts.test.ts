/*
 * Tests the merging of local and server counts against a fake server, on a fake clock. Time moves
 * only when a test advances it, so each test decides whether a change comes before or after a
 * request. `shown` plays the store, and `confirmMark` settles the latest request that was left
 * open.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { createUnreadCounts, type ReadMark, type UnreadByChat } from './unreadCounts.ts';

let shown: UnreadByChat;
/** Confirms the last read mark, like the server. */
let confirmMark: () => void;
let counts: ReturnType<typeof createUnreadCounts>;

const notifyServer = vi.fn<(chatId: string, mark: ReadMark) => Promise<void>>();

beforeEach(() => {
  vi.useFakeTimers();
  notifyServer.mockReset().mockImplementation(
    () =>
      new Promise(resolve => {
        confirmMark = resolve;
      }),
  );
  shown = { hall: 5, den: 2 };
  counts = createUnreadCounts({
    get: () => shown,
    set: unread => {
      shown = unread;
    },
    notifyServer,
    isNewestVisible: () => true,
  });
});
afterEach(() => vi.useRealTimers());

test('does not count a chat as unread again while the server has not confirmed that it was read', async () => {
  const reading = counts.markRead('hall', 7);
  vi.advanceTimersByTime(1_000);
  counts.addUnread('hall');
  vi.advanceTimersByTime(1_000);
  counts.applyServerCounts({ hall: 6, den: 3 }, performance.now(), null);
  // The mark for `hall` is still pending, so the server's 6 is ignored and the 1 added here stays.
  // `den` has no local change and takes the 3.
  expect(shown).toEqual({ hall: 1, den: 3 });

  confirmMark();
  await reading;
  // Without this step, the request would have the same time as the confirmation, and `hall` would
  // still count as changed here.
  vi.advanceTimersByTime(1);
  counts.applyServerCounts({ hall: 4 }, performance.now(), null);
  expect(shown).toEqual({ hall: 4 });
});

test('keeps messages marked as unread when an older count arrives', async () => {
  const requestedAt = performance.now();
  const marking = counts.markUnread('den', 4, 3);
  confirmMark();
  await marking;
  // No time has passed since `requestedAt`, and equal times count as changed here, so `den` keeps
  // its 3 although the server's counts lack it.
  counts.applyServerCounts({ hall: 5 }, requestedAt, null);
  expect(shown).toEqual({ hall: 5, den: 3 });
});

test('keeps the same object when no count has changed', () => {
  const before = shown;
  counts.applyServerCounts({ hall: 5, den: 2 }, performance.now(), null);
  expect(shown).toBe(before);
});

test('sends a lost read mark again, without messages that arrived later', async () => {
  notifyServer.mockRejectedValueOnce(new Error('offline'));
  await counts.markRead('hall', 7);
  counts.addUnread('hall');
  vi.advanceTimersByTime(1_000);
  // The result is false because `hall` is uncertain. The same call sends the pending mark again,
  // still for message 7.
  expect(counts.applyServerCounts({ hall: 6 }, performance.now(), null)).toBe(false);
  expect(notifyServer.mock.calls).toEqual([
    ['hall', { messageId: 7 }],
    ['hall', { messageId: 7 }],
  ]);
  expect(shown.hall).toBe(1);
});

test('keeps a chat marked as unread while messages arrive, until the user returns to it', async () => {
  void counts.markUnread('den', 4, 3);
  void counts.handleVisibleMessage('den', 9);
  void counts.markVisibleRead('den', 9);
  // 3 from the marking plus 1 for message 9; `markVisibleRead` does nothing while the chat is
  // marked as unread.
  expect(shown.den).toBe(4);
  void counts.markRead('den', 9);
  void counts.handleVisibleMessage('den', 10);
  expect(shown.den).toBe(0);
});

test('a chat that was marked as unread on another device stays unread, even if it is on screen here', async () => {
  notifyServer.mockResolvedValue();
  const seen = { id: 'den', newest: 9 };
  await counts.markRead('den', 8);
  vi.advanceTimersByTime(1_000);
  counts.applyServerCounts({ den: 1 }, performance.now(), seen);
  await vi.advanceTimersByTimeAsync(1_000);
  // Message 9 was already reported after the previous counts, so these send no third mark.
  counts.applyServerCounts({ den: 2 }, performance.now(), seen);
  expect(notifyServer.mock.calls).toEqual([
    ['den', { messageId: 8 }],
    ['den', { messageId: 9 }],
  ]);
});
