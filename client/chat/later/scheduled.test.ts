// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { combineStops } from '#core/listeners.ts';
import { addOtherPerson, closePage, intercept, openPageOf } from '#core/testing/page.ts';

test('scheduled messages return to the draft if they cannot be posted, but not if they were posted or cancelled', async () => {
  const server = await openPageOf('maya');
  const { api } = await import('#core/requests/api.ts');
  const { getHub, startHub } = await import('#core/hub/chatHub.ts');
  const { getDraft } = await import('../drafts/drafts.ts');
  const { getScheduledTarget, watchArrivals } = await import('../drafts/arrivals.ts');
  const { useSocial } = await import('#core/messages/social.ts');
  const { refreshScheduled, startScheduled } = await import('./scheduled.ts');
  const sam = await addOtherPerson(server, 'sam');
  const chat = { kind: 'direct', id: (await api.openDm(sam.id)).id } as const;
  await startHub();
  const end = combineStops([useSocial.getState().start(), watchArrivals(), startScheduled()]);
  const schedule = (text: string) =>
    api.schedule(getScheduledTarget(chat), text, new Date(Date.now() + 500).toISOString());

  // The message is cancelled on another device, and this page isn't notified.
  await schedule('Wake up!');
  await refreshScheduled(chat);
  const [cancelled] = await api.scheduled(getScheduledTarget(chat));
  await api.unschedule(cancelled?.id ?? '');
  await schedule('Good morning!');
  await vi.waitFor(async () => expect(await api.dmHistory(chat.id)).toHaveLength(1));
  const { id } = await api.me();
  // Simulates messages that an earlier page has scheduled: this page hasn't loaded the list.
  const unsent = ['Still asleep?', 'Then breakfast is mine.'];
  for (const text of unsent) await schedule(text);
  await sam.request('POST', `/api/blocks/${id}`);
  // Two responses are lost, and the live connection doesn't notice.
  const lost = new TypeError('Failed to fetch');
  vi.spyOn(api, 'scheduled').mockRejectedValueOnce(lost).mockRejectedValueOnce(lost);
  const back = () => getDraft(chat.id).outbox.map(({ text }) => text);
  await vi.waitFor(() => expect(back().sort()).toEqual(unsent));
  // The server keeps failed messages until they are sent or discarded, since the page may be closed.
  expect(await api.scheduled()).toHaveLength(2);

  // The failed messages have also returned to the user's other window, which sends them.
  await sam.request('DELETE', `/api/blocks/${id}`);
  for (const text of unsent) await getHub().invoke('SendDirectMessage', chat.id, text, null, null);
  await vi.waitFor(() => expect(back()).toEqual([]));
  await vi.waitFor(async () => expect(await api.scheduled()).toEqual([]));
  end();
  await closePage(server);
});

test('if the server drops failed messages, only those that were not posted return to the draft, even if the first check fails', async () => {
  const server = await openPageOf('maya');
  const { api } = await import('#core/requests/api.ts');
  const { startHub } = await import('#core/hub/chatHub.ts');
  const { getDraft } = await import('../drafts/drafts.ts');
  const { useChat } = await import('#core/messages/chat.ts');
  const { refreshScheduled, startScheduled } = await import('./scheduled.ts');
  const sam = await addOtherPerson(server, 'sam');
  const theo = await addOtherPerson(server, 'theo');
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
  await theo.request('POST', `/api/blocks/${(await api.me()).id}`);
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

test('a scheduled message that was posted while the page was starting is removed from the list', async () => {
  const server = await openPageOf('maya');
  const { api } = await import('#core/requests/api.ts');
  const { getHub, startHub } = await import('#core/hub/chatHub.ts');
  const { renderHook } = await import('#core/testing/renderHook.ts');
  const { refreshScheduled, startScheduled, useScheduledMessages } = await import('./scheduled.ts');
  const sam = await addOtherPerson(server, 'sam');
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

test('when the page becomes visible, updates scheduled messages that were changed or cancelled on another device', async () => {
  const server = await openPageOf('maya');
  const { api } = await import('#core/requests/api.ts');
  const { renderHook } = await import('#core/testing/renderHook.ts');
  const { useScheduledMessages } = await import('./scheduled.ts');
  const sam = await addOtherPerson(server, 'sam');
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

test('when a scheduled message is posted, shows the next one, even if both were scheduled on another device', async () => {
  const server = await openPageOf('maya');
  const { api } = await import('#core/requests/api.ts');
  const { startHub } = await import('#core/hub/chatHub.ts');
  const { renderHook } = await import('#core/testing/renderHook.ts');
  const { refreshScheduled, startScheduled, useScheduledMessages } = await import('./scheduled.ts');
  const sam = await addOtherPerson(server, 'sam');
  const chat = { kind: 'direct', id: (await api.openDm(sam.id)).id } as const;
  await startHub();
  const end = startScheduled();
  const waiting = renderHook(() => useScheduledMessages(chat));
  await refreshScheduled(chat);
  // The phone schedules both, and this page gets no event.
  const schedule = (text: string, inMs: number) =>
    api.schedule({ conversationId: chat.id }, text, new Date(Date.now() + inMs).toISOString());
  await schedule('Good evening!', 60_000);
  await schedule('Good morning!', 500);
  await vi.waitFor(
    () => expect(waiting.current().map(({ content }) => content)).toEqual(['Good evening!']),
    5_000,
  );
  waiting.unmount();
  end();
  await closePage(server);
});
