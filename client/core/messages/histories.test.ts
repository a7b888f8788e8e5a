import { expect, test, vi } from 'vitest';
import { messageHistories } from './histories.ts';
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
  const onNews = vi.fn();
  const histories = messageHistories<Message>({
    read: () => kept,
    write: next => {
      kept = next;
    },
    request,
    onNews,
  });
  return { house, histories, request, onNews, list: () => kept.lists.hall, kept: () => kept };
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
  await histories.refresh('hall');
  expect(list()).toEqual([{ id: 1 }, { id: 2, text: 'right' }]);
});

test('whoever opens a chat while it loads waits for the same page', async () => {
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
  await histories.refresh('hall');
  expect(await histories.loadOlder('hall')).toBe(11);
  expect(list()).toEqual(range(1, 61));
});

test('a page that was asked for before the connection came back does not hide what is missing', async () => {
  const { house, histories, list } = openHouse(range(1, 60));
  await histories.open('hall');
  house.meanwhile = histories.connectionIsBack;
  await histories.refresh('hall');
  house.said = range(1, 130);
  histories.append('hall', { id: 130 }, true);
  await histories.refresh('hall');
  expect(list()).toEqual(range(81, 130));
});

test('only messages that did not come live are news', async () => {
  const { house, histories, onNews } = openHouse(range(1, 3));
  await histories.open('hall');
  house.said = range(1, 4);
  histories.append('hall', { id: 4 }, true);
  await histories.refresh('hall');
  expect(onNews).toHaveBeenCalledTimes(1);
  house.said = range(1, 5);
  await histories.refresh('hall');
  expect(onNews).toHaveBeenCalledTimes(2);
});
