// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { together } from '#core/listeners.ts';
import { addNeighbour, closePage, openPageOf } from '#core/testing/page.ts';

test('a message that the server cannot post when it is due comes back to its writer, and no other does', async () => {
  const server = await openPageOf('maya');
  const { api } = await import('#core/requests/api.ts');
  const { getHub, startHub } = await import('#core/hub/chatHub.ts');
  const { draftIn } = await import('../drafts/drafts.ts');
  const { targetOf, watchArrivals } = await import('../drafts/arrivals.ts');
  const { useSocial } = await import('#core/messages/social.ts');
  const { refreshScheduled, startScheduled } = await import('./scheduled.ts');
  const sam = await addNeighbour(server, 'sam');
  const chat = { kind: 'direct', id: (await api.openDm(sam.id)).id } as const;
  await startHub();
  const end = together([useSocial.getState().start(), watchArrivals(), startScheduled()]);
  const schedule = (text: string) =>
    api.schedule(targetOf(chat), text, new Date(Date.now() + 500).toISOString());

  // Cancelled on another device, where this page learns nothing of it.
  await schedule('Wake up!');
  await refreshScheduled(chat);
  const [cancelled] = await api.scheduled(targetOf(chat));
  await api.unschedule(cancelled?.id ?? '');
  await schedule('Good morning!');
  await vi.waitFor(async () => expect(await api.dmHistory(chat.id)).toHaveLength(1), 5_000);
  const { id } = await api.me();
  // As if planned by an earlier page: this one has not looked what waits here.
  const unsent = ['Still asleep?', 'Then breakfast is mine.'];
  for (const text of unsent) await schedule(text);
  await sam.ask('POST', `/api/blocks/${id}`);
  const back = () => draftIn(chat.id).words.map(({ text }) => text);
  await vi.waitFor(() => expect(back().sort()).toEqual(unsent), 5_000);
  // Until they are sent or given up: this page could end with them.
  expect(await api.scheduled()).toHaveLength(2);

  // It came back to the writer's other window, too, which sends it.
  await sam.ask('DELETE', `/api/blocks/${id}`);
  for (const text of unsent) await getHub().invoke('SendDirectMessage', chat.id, text, null, null);
  await vi.waitFor(() => expect(back()).toEqual([]), 5_000);
  await vi.waitFor(async () => expect(await api.scheduled()).toEqual([]), 5_000);
  end();
  await closePage(server);
});
