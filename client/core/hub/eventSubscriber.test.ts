// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { LocalServer } from '../../../localserver/server.ts';
import { delayEvents } from '../testing/hubEvents.ts';
import { addOtherPerson, closePage, openPageOf } from '../testing/page.ts';

let server: LocalServer;
beforeEach(async () => {
  server = await openPageOf('maya');
});
afterEach(() => closePage(server));

test('every handler gets an event before any of them gets the next one, even if both events arrive together and one handler fails', async () => {
  const sam = await addOtherPerson(server, 'sam');
  const { api } = await import('../requests/api.ts');
  const { getHub, startHub } = await import('./chatHub.ts');
  const { subscribeHubEvents } = await import('./subscribeHubEvents.ts');
  const { id } = await api.openDm(sam.id);
  // The first handler's error ends up in `console.error`. The spy keeps it out of the test output
  // and counts it.
  const reported = vi.spyOn(console, 'error').mockReturnValue();
  const received: string[] = [];
  const stops = ['first', 'second'].map(who =>
    subscribeHubEvents({
      DirectMessageReceived({ content }) {
        received.push(`${who}: ${content}`);
        if (who === 'first') throw new Error('That was too much.');
      },
      DirectMessageEdited: ({ content }) => received.push(`${who}: ${content}`),
    }),
  );
  await startHub();

  const { held, deliver } = delayEvents(getHub());
  // This listener is added before the message is sent, so its event can't be missed. The edit
  // below needs the id that it brings.
  const receivedId = new Promise<number>(resolve =>
    sam.hub.on('DirectMessageReceived', one => resolve(one.id)),
  );
  await sam.hub.invoke('SendDirectMessage', id, 'Dinner', null, null);
  await sam.hub.invoke('EditDirectMessage', await receivedId, 'Dinner at eight');
  // Delivery waits until the edit is held too. Otherwise the events could arrive one by one, and
  // the order would prove nothing.
  await vi.waitFor(() => expect(held.join()).toContain('at eight'));
  deliver();
  // Two events for two handlers make four entries. The first handler adds its entry before it
  // throws, so its failure doesn't lower the count.
  await vi.waitFor(() => expect(received).toHaveLength(4));
  expect(received).toEqual([
    'first: Dinner',
    'second: Dinner',
    'first: Dinner at eight',
    'second: Dinner at eight',
  ]);
  expect(reported).toHaveBeenCalledTimes(1);

  // `slice(4)` skips the earlier entries, so a handler that was still subscribed would show up as
  // an extra 'first: Soup'.
  stops[0]?.();
  await sam.hub.invoke('SendDirectMessage', id, 'Soup', null, null);
  await vi.waitFor(() => expect(received.slice(4)).toEqual(['second: Soup']));
});
