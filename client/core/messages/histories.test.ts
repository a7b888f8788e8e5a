/*
 * Runs the paged message lists against an in-memory server whose messages a test can replace. A
 * request takes its page first and calls the one-shot `meanwhile` before it returns, so live
 * events, reconnects and newer messages can fall exactly between the server's answer and its
 * arrival. The tests open the chat 'hall', change the server or report a reconnect, load again,
 * and compare the saved list with the expected ids.
 */
import { expect, test, vi } from 'vitest';
import { createHistories } from './histories.ts';
import { createMessageChanges } from './messageChanges.ts';
import type { Histories } from './messageLists.ts';

type Message = { readonly id: number; readonly text?: string };

/**
 * A client, and a server with its messages. `meanwhile` runs after the server has answered, but
 * before the response arrives.
 */
function startClient(messages: readonly Message[]) {
  let saved: Histories<Message> = { lists: {}, complete: {} };
  const server: { messages: readonly Message[]; meanwhile?: () => void } = { messages };
  // Without `before`, the page is the newest one. The 50 must match `PAGE_SIZE` in histories.ts: a
  // shorter answer is taken as the start of the history, and the list is then marked as complete.
  const request = vi.fn(async (_chatId: string, before = Number.POSITIVE_INFINITY) => {
    const page = server.messages.filter(({ id }) => id < before).slice(-50);
    await Promise.resolve();
    server.meanwhile?.();
    // Cleared after one run. A callback that reports a reconnect makes the page outdated, so it is
    // requested again, and running the callback each time would never let that end.
    server.meanwhile = undefined;
    return page;
  });
  const histories = createHistories<Message>({
    read: () => saved,
    write: next => {
      saved = next;
    },
    request,
    onNewestLoaded: () => undefined,
    changes: createMessageChanges(),
    hasThreads: false,
  });
  // `list` and `saved` are functions because each write replaces the saved object.
  return { server, histories, request, list: () => saved.lists.hall, saved: () => saved };
}
/**
 * Both ends are included: range(61, 400) has 340 messages.
 */
const range = (from: number, to: number): readonly Message[] =>
  Array.from({ length: to - from + 1 }, (_, index) => ({ id: from + index }));

test('applies changes that arrive while a page is loading', async () => {
  const { server, histories, list } = startClient([{ id: 1 }, { id: 2, text: 'typo' }, { id: 3 }]);
  const changes = () => {
    histories.change('hall', 2, { text: 'rihgt' });
    histories.change('hall', 2, { text: 'right' });
    histories.remove('hall', 3);
  };
  server.meanwhile = changes;
  await histories.open('hall');
  expect(list()).toEqual([{ id: 1 }, { id: 2, text: 'right' }]);

  // The server still answers with the typo and message 3, so the changes must be applied to the
  // reloaded page too.
  server.meanwhile = changes;
  await histories.refreshAll(null);
  expect(list()).toEqual([{ id: 1 }, { id: 2, text: 'right' }]);
});

test('loads the page only once when a chat is opened twice', async () => {
  const { histories, request, list } = startClient(range(1, 3));
  // Not awaited, so the second call finds the first one's promise in `opening` and shares its
  // request.
  void histories.open('hall');
  await histories.open('hall');
  expect([list()?.length, request.mock.calls.length]).toEqual([3, 1]);
});

test('requests the first page again if the connection was lost while it was loading', async () => {
  const { histories, request, list } = startClient(range(1, 3));
  // 'hall' has no saved list yet, so the reconnect finds it only through its pending page. That
  // page is then outdated, which turns the error into a second request.
  request.mockImplementationOnce(async () => {
    histories.handleReconnect();
    throw new Error('No answer.');
  });
  await histories.open('hall');
  expect(list()).toEqual(range(1, 3));
});

test('loads all messages of a channel that was empty before the connection was lost', async () => {
  const { server, histories, list, saved } = startClient([]);
  await histories.open('hall');
  expect(saved().complete.hall).toBe(true);
  server.messages = range(1, 61);
  histories.handleReconnect();
  // The gap is measured from the newest id at the reconnect, 0, not from the live 61. The newest
  // page starts at 12, and 12 > 0 ends the complete state, which leaves 1 to 11 for `loadOlder`.
  histories.append('hall', { id: 61 }, true);
  await histories.refreshAll(null);
  expect(await histories.loadOlder('hall')).toBe(11);
  expect(list()).toEqual(range(1, 61));
});

test('loads missed messages even if a page was requested before the reconnect', async () => {
  const { server, histories, list } = startClient(range(1, 60));
  await histories.open('hall');
  // The first answer, 11 to 60, is thrown away. The second starts at 81, beyond the last known id
  // 60, so the older messages are dropped.
  server.meanwhile = () => {
    server.messages = range(1, 130);
    histories.handleReconnect();
    histories.append('hall', { id: 130 }, true);
  };
  await histories.refreshAll(null);
  expect(list()).toEqual(range(81, 130));
});

test('updates all loaded messages after a reconnect, not only the newest page', async () => {
  const { server, histories, list, saved } = startClient(range(1, 180));
  await histories.open('hall');
  await histories.loadOlder('hall');
  const messages = range(1, 200).filter(({ id }) => id !== 90 && id !== 150);
  server.messages = messages.map(message => (message.id === 100 ? { id: 100, text: 'edited' } : message));
  histories.handleReconnect();
  await histories.refreshAll(null);
  expect(list()).toEqual(server.messages.slice(-(list()?.length ?? 0)));
  // Without 90 and 150, the pages start at 151, 100 and 49, so the list may begin lower than its
  // former start, 81.
  expect(list()?.[0]?.id).toBeLessThanOrEqual(81);
  expect(saved().complete.hall).toBe(false);
});

test('keeps older messages while the gap is filled, until the user goes to the end', async () => {
  const { server, histories, list } = startClient(range(1, 60));
  await histories.open('hall');
  histories.keepLoaded('hall', true);
  server.messages = range(1, 400);
  histories.handleReconnect();
  histories.append('hall', { id: 400 }, true);
  await histories.refreshAll(null);
  expect(list()).toEqual(range(1, 400));

  server.messages = range(1, 800);
  histories.handleReconnect();
  // Whether to keep older messages is decided after the response. The page 751 to 800 doesn't
  // connect to 400, so only that page remains.
  server.meanwhile = () => histories.keepLoaded('hall', false);
  await histories.refreshAll(null);
  expect(list()).toEqual(range(751, 800));
});

test('finds all messages since a given one, however many there are, and keeps the list short', async () => {
  const { server, histories, list } = startClient(range(1, 60));
  await histories.open('hall');
  server.messages = range(1, 400);
  // The newest page starts at 351. Six older pages are searched, down to 51, and ids up to 60 are
  // filtered out.
  const messages = await histories.since('hall', 60);
  expect([messages, list()]).toEqual([range(61, 400), range(351, 400)]);
});
