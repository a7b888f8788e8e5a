import { expect, test, vi } from 'vitest';
import { createHistories } from './histories.ts';
import { createMessageChanges } from './messageChanges.ts';
import type { Histories } from './messageLists.ts';

type Message = { readonly id: number; readonly text?: string };

/** A client and the server's list. `meanwhile` is what happens after the server has answered and before that arrives. */
function openHouse(said: readonly Message[]) {
  let kept: Histories<Message> = { lists: {}, complete: {} };
  const house: { said: readonly Message[]; meanwhile?: () => void } = { said };
  const request = vi.fn(async (_placeId: string, before = Number.POSITIVE_INFINITY) => {
    const page = house.said.filter(({ id }) => id < before).slice(-50);
    await Promise.resolve();
    house.meanwhile?.();
    house.meanwhile = undefined;
    return page;
  });
  const histories = createHistories<Message>({
    read: () => kept,
    write: next => {
      kept = next;
    },
    request,
    retryUntilAnswered: ask => ask(),
    onNewest: () => undefined,
    changes: createMessageChanges(),
    hasThreads: false,
  });
  return { house, histories, request, list: () => kept.lists.hall, kept: () => kept };
}
const range = (from: number, to: number): readonly Message[] =>
  Array.from({ length: to - from + 1 }, (_, index) => ({ id: from + index }));

test('what becomes of a message while its page is on the way is not undone by the page', async () => {
  const { house, histories, list } = openHouse([{ id: 1 }, { id: 2, text: 'typo' }, { id: 3 }]);
  const changes = () => {
    histories.change('hall', 2, { text: 'rihgt' });
    histories.change('hall', 2, { text: 'right' });
    histories.remove('hall', 3);
  };
  house.meanwhile = changes;
  await histories.open('hall');
  expect(list()).toEqual([{ id: 1 }, { id: 2, text: 'right' }]);

  house.meanwhile = changes;
  await histories.refreshAll(null);
  expect(list()).toEqual([{ id: 1 }, { id: 2, text: 'right' }]);
});

test('opening a chat while it loads waits for the same page', async () => {
  const { histories, request, list } = openHouse(range(1, 3));
  void histories.open('hall');
  await histories.open('hall');
  expect([list()?.length, request.mock.calls.length]).toEqual([3, 1]);
});

test('a first page that was lost with the connection is asked for again on the new one', async () => {
  const { histories, request, list } = openHouse(range(1, 3));
  request.mockImplementationOnce(async () => {
    histories.connectionIsBack();
    throw new Error('No answer.');
  });
  await histories.open('hall');
  expect(list()).toEqual(range(1, 3));
});

test('a channel that was empty before the connection was lost can be read from its beginning', async () => {
  const { house, histories, list, kept } = openHouse([]);
  await histories.open('hall');
  expect(kept().complete.hall).toBe(true);
  house.said = range(1, 61);
  histories.connectionIsBack();
  histories.append('hall', { id: 61 }, true);
  await histories.refreshAll(null);
  expect(await histories.loadOlder('hall')).toBe(11);
  expect(list()).toEqual(range(1, 61));
});

test('a page that was asked for before the connection came back does not hide what is missing', async () => {
  const { house, histories, list } = openHouse(range(1, 60));
  await histories.open('hall');
  house.meanwhile = () => {
    house.said = range(1, 130);
    histories.connectionIsBack();
    histories.append('hall', { id: 130 }, true);
  };
  await histories.refreshAll(null);
  expect(list()).toEqual(range(81, 130));
});

test('after a cut all that is loaded is as it stands now, not only the newest page', async () => {
  const { house, histories, list, kept } = openHouse(range(1, 180));
  await histories.open('hall');
  await histories.loadOlder('hall');
  const said = range(1, 200).filter(({ id }) => id !== 90 && id !== 150);
  house.said = said.map(message => (message.id === 100 ? { id: 100, text: 'edited' } : message));
  histories.connectionIsBack();
  await histories.refreshAll(null);
  expect(list()).toEqual(house.said.slice(-(list()?.length ?? 0)));
  expect(list()?.[0]?.id).toBeLessThanOrEqual(81);
  expect(kept().complete.hall).toBe(false);
});

test('older messages stay on screen while the gap is filled, until one goes to the end', async () => {
  const { house, histories, list } = openHouse(range(1, 60));
  await histories.open('hall');
  histories.hold('hall', true);
  house.said = range(1, 400);
  histories.connectionIsBack();
  histories.append('hall', { id: 400 }, true);
  await histories.refreshAll(null);
  expect(list()).toEqual(range(1, 400));

  house.said = range(1, 800);
  histories.connectionIsBack();
  house.meanwhile = () => histories.hold('hall', false);
  await histories.refreshAll(null);
  expect(list()).toEqual(range(751, 800));
});

test('what was said since a message can be found however long ago that is, and the list stays short', async () => {
  const { house, histories, list } = openHouse(range(1, 60));
  await histories.open('hall');
  house.said = range(1, 400);
  const said = await histories.since('hall', ({ id }) => id <= 60);
  expect([said, list()]).toEqual([range(61, 400), range(351, 400)]);
});
