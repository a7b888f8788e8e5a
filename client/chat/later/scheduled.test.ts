// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { together } from '#core/listeners.ts';
import { addNeighbour, closePage, intercept, openPageOf } from '#core/testing/page.ts';

test('a message that the server cannot post when it is due comes back to its writer, and no other does', async () => {
  const server = await openPageOf('maya');
  const { api } = await import('#core/requests/api.ts');
  const { getHub, startHub } = await import('#core/hub/chatHub.ts');
  const { getDraft } = await import('../drafts/drafts.ts');
  const { getScheduledTarget, watchArrivals } = await import('../drafts/arrivals.ts');
  const { useSocial } = await import('#core/messages/social.ts');
  const { refreshScheduled, startScheduled } = await import('./scheduled.ts');
  const sam = await addNeighbour(server, 'sam');
  const chat = { kind: 'direct', id: (await api.openDm(sam.id)).id } as const;
  await startHub();
  const end = together([useSocial.getState().start(), watchArrivals(), startScheduled()]);
  const schedule = (text: string) =>
    api.schedule(getScheduledTarget(chat), text, new Date(Date.now() + 500).toISOString());

  // Cancelled on another device, where this page learns nothing of it.
  await schedule('Wake up!');
  await refreshScheduled(chat);
  const [cancelled] = await api.scheduled(getScheduledTarget(chat));
  await api.unschedule(cancelled?.id ?? '');
  await schedule('Good morning!');
  await vi.waitFor(async () => expect(await api.dmHistory(chat.id)).toHaveLength(1), 5_000);
  const { id } = await api.me();
  // As if planned by an earlier page: this one has not looked what waits here.
  const unsent = ['Still asleep?', 'Then breakfast is mine.'];
  for (const text of unsent) await schedule(text);
  await sam.ask('POST', `/api/blocks/${id}`);
  // Two answers get lost, of which the live connection knows nothing.
  const lost = new TypeError('Failed to fetch');
  vi.spyOn(api, 'scheduled').mockRejectedValueOnce(lost).mockRejectedValueOnce(lost);
  const back = () => getDraft(chat.id).outbox.map(({ text }) => text);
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

test('where the server forgets what it could not post, nothing that stands there comes back, though nobody can look at first', async () => {
  const server = await openPageOf('maya');
  const { api } = await import('#core/requests/api.ts');
  const { startHub } = await import('#core/hub/chatHub.ts');
  const { getDraft } = await import('../drafts/drafts.ts');
  const { useChat } = await import('#core/messages/chat.ts');
  const { refreshScheduled, startScheduled } = await import('./scheduled.ts');
  const sam = await addNeighbour(server, 'sam');
  const theo = await addNeighbour(server, 'theo');
  const { scheduled } = api;
  vi.spyOn(api, 'scheduled').mockImplementation(async target =>
    (await scheduled(target)).filter(({ failed }) => !failed),
  );
  await startHub();
  useChat.setState({ connected: true });
  const end = startScheduled();
  const sendAt = new Date(Date.now() + 700).toISOString();
  const [posted, unsent] = [(await api.openDm(sam.id)).id, (await api.openDm(theo.id)).id];
  for (const id of [posted, unsent]) {
    await api.schedule({ conversationId: id }, 'Good morning!', sendAt);
    await refreshScheduled({ kind: 'direct', id });
  }
  await theo.ask('POST', `/api/blocks/${(await api.me()).id}`);
  const look = intercept(`/api/dms/${posted}/messages`, send => send());
  look.mockRejectedValueOnce(new TypeError('Failed to fetch'));
  await vi.waitFor(
    () => expect(getDraft(unsent).outbox.length + getDraft(unsent).text.length).toBeGreaterThan(0),
    8_000,
  );
  expect(look).toHaveBeenCalled();
  expect([getDraft(posted).text, getDraft(unsent).text]).toEqual(['', 'Good morning!']);
  end();
  await closePage(server);
}, 20_000);

test('what was posted while the page was still starting no longer waits there', async () => {
  const server = await openPageOf('maya');
  const { api } = await import('#core/requests/api.ts');
  const { getHub, startHub } = await import('#core/hub/chatHub.ts');
  const { renderHook } = await import('#core/testing/renderHook.ts');
  const { refreshScheduled, startScheduled, useScheduledMessages } = await import('./scheduled.ts');
  const sam = await addNeighbour(server, 'sam');
  const chat = { kind: 'direct', id: (await api.openDm(sam.id)).id } as const;
  await startHub();
  const posted = new Promise<void>(resolve => getHub().on('ScheduledSent', () => resolve()));
  await api.schedule({ conversationId: chat.id }, 'Good morning!', new Date(Date.now() + 500).toISOString());
  await refreshScheduled(chat);
  const waiting = renderHook(() => useScheduledMessages(chat));
  expect(waiting.current()).toHaveLength(1);
  await posted;
  const end = startScheduled();
  await vi.waitFor(() => expect(waiting.current()).toEqual([]));
  waiting.unmount();
  end();
  await closePage(server);
});

test('what is changed or cancelled on another device does not stand here for long', async () => {
  const server = await openPageOf('maya');
  const { api } = await import('#core/requests/api.ts');
  const { renderHook } = await import('#core/testing/renderHook.ts');
  const { useScheduledMessages } = await import('./scheduled.ts');
  const sam = await addNeighbour(server, 'sam');
  const chat = { kind: 'direct', id: (await api.openDm(sam.id)).id } as const;
  const target = { conversationId: chat.id };
  await api.schedule(target, 'Good morning!', new Date(Date.now() + 60_000).toISOString());
  const [{ id } = { id: '' }] = await api.scheduled(target);
  const waiting = renderHook(() => useScheduledMessages(chat));
  const seeOnReturn = (...texts: readonly string[]) =>
    vi.waitFor(() => {
      document.dispatchEvent(new Event('visibilitychange'));
      expect(waiting.current().map(({ content }) => content)).toEqual(texts);
    });
  await seeOnReturn('Good morning!');
  await api.editScheduled(id, 'Good evening!');
  await seeOnReturn('Good evening!');
  await api.unschedule(id);
  await seeOnReturn();
  waiting.unmount();
  await closePage(server);
});
