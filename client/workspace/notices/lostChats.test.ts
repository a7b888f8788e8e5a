// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { combineStops } from '#core/listeners.ts';
import { closePage, openPageOf } from '#core/testing/page.ts';

// Runs the client against a test server and walks through the ways a text can be left behind: a
// scheduled message, a file in a thread, an open edit and a room draft.
test('finds unsent texts in deleted channels, even scheduled ones, until they are saved or discarded', async () => {
  const server = await openPageOf('maya');
  const { api } = await import('#core/requests/api.ts');
  const { id: serverId } = await api.createServer('Household', '#ff8552');
  const party = await api.createChannel(serverId, 'party', 'Text');
  const attic = await api.createChannel(serverId, 'attic', 'Text');
  // Falls due 1.5 seconds from now. The channel is deleted right away, so the text has nowhere to
  // go and must turn up as unsent.
  await api.schedule({ channelId: party.id }, 'Cake!', new Date(Date.now() + 1_500).toISOString());
  // Deleted before the client starts, so the client has to recognise a lost channel that it never
  // had in its lists.
  await api.deleteChannel(serverId, party.id);

  const { startClient } = await import('../startClient.ts');
  const { startScheduled } = await import('#chat/later/scheduled.ts');
  const { getChannelConversation } = await import('#core/messages/channelConversation.ts');
  const drafts = await import('#chat/drafts/drafts.ts');
  const { addToDraft, writeDraft } = await import('#chat/drafts/field.ts');
  const { createPendingFile } = await import('#chat/drafts/tray.ts');
  const { discardDrafts, returnText } = await import('#chat/drafts/outbox.ts');
  const { startEdit, setEdit } = await import('#chat/drafts/openEdits.ts');
  const { getUnsentTexts, dismissLostChat, useLostChats } = await import('./lostChats.ts');
  const { renderHook } = await import('#core/testing/renderHook.ts');
  const end = combineStops([startClient(), startScheduled()]);
  const lost = renderHook(useLostChats);
  // This draft has its own id and belongs to the channel only through its conversation, so the
  // file must be found that way.
  drafts.openDraft(getChannelConversation(attic.id), 'thread 7');
  addToDraft('thread 7', createPendingFile(new File(['la'], 'voice.webm')));
  await vi.waitFor(() => expect(lost.current()).toEqual([party.id]));
  expect(getUnsentTexts(drafts.useDrafts.getState(), party.id).text).toBe('Cake!');
  startEdit(attic.id, { id: 1, content: 'Soup' });
  setEdit(attic.id, { messageId: 1, text: 'Soup and bread', original: 'Soup' });
  // This edit is opened but not changed, so it must add nothing to the unsent text checked below.
  startEdit(attic.id, { id: 2, content: 'At seven' });
  expect(drafts.getUnsentText(drafts.getDraft(attic.id))).toBe('Soup and bread');
  await api.deleteChannel(serverId, attic.id);
  // Both sides are sorted because the order of the lost channels doesn't matter here.
  await vi.waitFor(() => expect([...lost.current()].sort()).toEqual([party.id, attic.id].sort()));

  dismissLostChat(party.id);
  await vi.waitFor(() => expect(lost.current()).toEqual([attic.id]));
  // Dismissing stored "Cake!" as the saved contents. The returned text makes the contents differ
  // from that, so the channel is reported again.
  returnText(party.id, { text: 'And candles' }, 'Not sent.');
  await vi.waitFor(() => expect(lost.current()).toHaveLength(2));

  const porch = await api.createChannel(serverId, 'porch', 'Voice');
  writeDraft(drafts.getRoomDraftId(porch.id, false), 'Is that chair free?');
  writeDraft(drafts.getRoomDraftId('somebody', true), 'Nice curtains');
  await api.deleteChannel(serverId, porch.id);
  await vi.waitFor(() => expect(lost.current()).toContain(porch.id));
  // The three are party, attic and porch. The text written for "somebody" must not count as a lost
  // channel.
  expect(lost.current()).toHaveLength(3);
  expect(getUnsentTexts(drafts.useDrafts.getState(), porch.id).text).toBe('Is that chair free?');
  // Removes the drafts themselves, whereas dismissLostChat only remembers what they contained.
  discardDrafts(porch.id);
  await vi.waitFor(() => expect(lost.current()).toHaveLength(2));
  end();
  await closePage(server);
});
