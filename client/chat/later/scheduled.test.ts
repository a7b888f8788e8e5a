// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { combineStops } from '#core/listeners.ts';
import { addOtherPerson, closePage, openPageOf } from '#core/testing/page.ts';

test('scheduled messages return to the draft if they cannot be posted, but not if they were posted or cancelled', async () => {
  const server = await openPageOf('maya');
  const { api } = await import('#core/requests/api.ts');
  const { startHub } = await import('#core/hub/chatHub.ts');
  const { getDraft } = await import('../drafts/drafts.ts');
  const { useSocial } = await import('#core/messages/social.ts');
  const { getScheduledTarget, refreshScheduled, startScheduled } = await import('./scheduled.ts');
  const sam = await addOtherPerson(server, 'sam');
  const chat = { kind: 'direct', id: (await api.openDm(sam.id)).id } as const;
  await startHub();
  const end = combineStops([useSocial.getState().start(), startScheduled()]);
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
  await vi.waitFor(() => expect(getDraft(chat.id).text.split('\n').sort()).toEqual(unsent));
  await vi.waitFor(async () => expect(await api.scheduled()).toEqual([]));
  end();
  await closePage(server);
});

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
