// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { combineStops } from '#core/listeners.ts';
import { addOtherPerson, closePage, openPageOf } from '#core/testing/page.ts';

test('scheduled messages return to the draft if they cannot be posted, but not if they were posted', async () => {
  const server = await openPageOf('maya');
  const { api } = await import('#core/requests/api.ts');
  const { startHub } = await import('#core/hub/chatHub.ts');
  const { getDraft } = await import('../drafts/drafts.ts');
  const { useSocial } = await import('#core/messages/social.ts');
  const { followScheduledFailures } = await import('./scheduled.ts');
  const sam = await addOtherPerson(server, 'sam');
  const { id: conversationId } = await api.openDm(sam.id);
  await startHub();
  // Joins both stop functions, so that `end` detaches everything before the page closes.
  const end = combineStops([useSocial.getState().start(), followScheduledFailures()]);
  // Due after half a second, so the server handles it during the test.
  const schedule = (text: string) =>
    api.schedule({ conversationId }, text, new Date(Date.now() + 500).toISOString());

  await schedule('Good morning!');
  // The first message must be posted before the block below, or it would fail like the others.
  await vi.waitFor(async () => expect(await api.dmHistory(conversationId)).toHaveLength(1));
  const unsent = ['Still asleep?', 'Then breakfast is mine.'];
  for (const text of unsent) await schedule(text);
  // Sam blocks the user before the two messages are due, so they can't be posted.
  await sam.request('POST', `/api/blocks/${(await api.me()).id}`);
  // Sorted, because the messages may return in either order. The exact match also shows that “Good
  // morning!” didn't come back.
  await vi.waitFor(() => expect(getDraft(conversationId).text.split('\n').sort()).toEqual(unsent));
  // Each returned message is deleted on the server, or the next check for failures would return it
  // again.
  await vi.waitFor(async () => expect(await api.scheduled()).toEqual([]));
  end();
  await closePage(server);
});

test('when a scheduled message is posted, shows the next one, even if both were scheduled on another device', async () => {
  const server = await openPageOf('maya');
  const { api } = await import('#core/requests/api.ts');
  const { startHub } = await import('#core/hub/chatHub.ts');
  const { renderHook } = await import('#core/testing/renderHook.ts');
  const { useScheduledMessages } = await import('./scheduled.ts');
  const sam = await addOtherPerson(server, 'sam');
  const { id } = await api.openDm(sam.id);
  await startHub();
  const waiting = renderHook(() => useScheduledMessages({ kind: 'direct', id }));
  // Loads the list while it is still empty, so what appears later must come from another load.
  await waiting.current().refresh();
  // The phone schedules both, and this page gets no event.
  const schedule = (text: string, inMs: number) =>
    api.schedule({ conversationId: id }, text, new Date(Date.now() + inMs).toISOString());
  // Due in a minute, so it is still waiting when “Good morning!” is posted. That posting makes the
  // hook load the list again, which is how this message first appears.
  await schedule('Good evening!', 60_000);
  await schedule('Good morning!', 500);
  await vi.waitFor(
    () => expect(waiting.current().items.map(({ content }) => content)).toEqual(['Good evening!']),
    5_000,
  );
  waiting.unmount();
  await closePage(server);
});
