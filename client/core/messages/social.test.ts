// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { DirectMessage } from '#contract/chat/direct.ts';
import type { LocalServer } from '../../../localserver/server.ts';
import type { Person } from '../../../localserver/testPerson.ts';
import { desktopNotifications } from '../testing/desktopNotifications.ts';
import { addOtherPerson, closePage, intercept, openPageOf } from '../testing/page.ts';

/** Maya uses the page. Sam writes to her. */
let server: LocalServer;
let sam: Person;
let social: typeof import('./social.ts')['useSocial'];
let all: typeof import('./conversations.ts');
let hub: typeof import('../hub/chatHub.ts');
let focus: typeof import('../notifications/focus.ts');
let convo: string;
/** Call this when the end of the conversation is no longer visible. */
let leaveEnd: () => void;
/** Notifications on the desktop, as "title: body". */
let shown: readonly string[];

beforeEach(async () => {
  server = await openPageOf('maya');
  const { api } = await import('../requests/api.ts');
  ({ useSocial: social } = await import('./social.ts'));
  all = await import('./conversations.ts');
  hub = await import('../hub/chatHub.ts');
  focus = await import('../notifications/focus.ts');
  const { useSettings } = await import('../settings/settings.ts');
  // Each message then has its own notification, which the tests compare word for word.
  useSettings.getState().update({ groupNotifications: false });
  sam = await addOtherPerson(server, 'sam');
  convo = (await api.openDm(sam.id)).id;

  // The hub and the stores have to run before Sam writes, or the page wouldn't receive his
  // messages as events.
  await hub.startHub();
  all.conversations.start();
  state().start();
  await all.conversations.reload();
  // The tests begin with the end of the conversation in view, but the conversation itself isn't
  // visible until setVisibleConversation names it.
  leaveEnd = state().markEndVisible(convo);
  // This one array is filled as notifications appear, so the tests can keep reading it.
  shown = desktopNotifications();
});
afterEach(() => closePage(server));

/**
 * Fetched anew for each use, because the store replaces its state object on changes and a kept one
 * would go stale.
 */
const state = () => social.getState();
const list = () => state().messages[convo] ?? [];
const texts = () => list().map(({ content }) => content);
const sendMessage = (content: string) => sam.hub.invoke('SendDirectMessage', convo, content, null, null);
/**
 * Compares the last message alone, so it works for messages that arrive at the end, not for edits
 * further up.
 */
const waitForText = (content: string) => vi.waitFor(() => expect(texts().at(-1)).toBe(content));
/** Number of messages that the server counts as unread for Maya, and for Sam. */
const countForMaya = async () => {
  const { api } = await import('../requests/api.ts');
  return (await api.getUnread()).conversations[convo] ?? 0;
};
const countForSam = async () => (await sam.request('GET', '/api/me/unread')).body.conversations[convo] ?? 0;

test('lets two people write, react, edit and forward', async () => {
  const onMessage = vi.fn<(message: DirectMessage) => void>();
  // Sam has to listen before Maya writes, or the event could pass unnoticed.
  sam.hub.on('DirectMessageReceived', onMessage);
  await state().send(convo, 'Film tonight?');
  await waitForText('Film tonight?');
  expect(onMessage.mock.lastCall?.[0]).toMatchObject({ content: 'Film tonight?', conversationId: convo });
  expect(await countForSam()).toBe(1);

  const id = list()[0]?.id ?? 0;
  await sam.hub.invoke('AddDirectReaction', id, '🍿');
  await state().edit(id, 'Film at eight?');
  await state().pin(id, true);
  // The reaction, the edit and the pin arrive as separate events, so this waits until the message
  // shows all three.
  await vi.waitFor(() =>
    expect(list()[0]).toMatchObject({
      content: 'Film at eight?',
      isPinned: true,
      reactions: [{ emoji: '🍿' }],
    }),
  );
  await state().forward(convo, 'popcorn', null, 'jo');
  await waitForText('popcorn');
  // The preview in the conversation list has to follow the newest message through forwarding,
  // editing and deleting. Once the last message is gone, it is empty.
  await vi.waitFor(() => expect(all.conversationsNow()[0]?.lastMessage).toBe('popcorn'));
  await state().remove(convo, id);
  await vi.waitFor(() => expect(texts()).toEqual(['popcorn']));
  await state().edit(list()[0]?.id ?? 0, 'sweet popcorn');
  await vi.waitFor(() => expect(all.conversationsNow()[0]?.lastMessage).toBe('sweet popcorn'));
  await state().remove(convo, list()[0]?.id ?? 0);
  await vi.waitFor(() => expect(all.conversationsNow()[0]?.lastMessage).toBe(''));
  // Errors from the hub must reach the caller, so that the page can show them.
  await expect(state().forward('nowhere', 'lost', null, 'jo')).rejects.toThrow();
  await expect(state().remove(convo, 9_999)).rejects.toThrow('That message was deleted.');
});

test('lets two people vote in a poll, and shows when the other person is typing or reacts', async () => {
  await state().createPoll(convo, 'Soup or pie?', ['Soup', 'Pie'], false, null);
  // A function, since each vote replaces the poll in the list.
  const poll = () => list()[0]?.poll;
  await vi.waitFor(() => expect(poll()?.totalVotes).toBe(0));
  const { id = '', options = [] } = poll() ?? {};
  await sam.hub.invoke('VoteDirectPoll', id, options[0]?.id ?? '');
  await state().votePoll(id, options[1]?.id ?? '');
  // Sam and Maya each voted once, through different connections, and the page must count both.
  await vi.waitFor(() => expect(poll()?.totalVotes).toBe(2));
  await state().endPoll(id);
  await vi.waitFor(() => expect(poll()?.closed).toBe(true));

  await sam.hub.invoke('DirectTyping', convo);
  await vi.waitFor(() => expect(state().typing[convo]).toEqual([sam.id]));
  await sendMessage('Pie it is');
  // The message itself ends the typing indicator.
  await vi.waitFor(() => expect(state().typing[convo]).toEqual([]));
  // Starts waiting before Maya types, since an event that came earlier would be missed.
  const hers = sam.next('DirectTyping');
  await state().notifyTyping(convo);
  await hers;
  // The first message is the poll that Maya created, so this is a reaction to something of hers.
  await sam.hub.invoke('AddDirectReaction', list()[0]?.id ?? 0, '🥧');
  await vi.waitFor(() => expect(shown.at(-1)).toContain('sam reacted 🥧'));
});

test('names a new friend in the notification for their first message, and stops showing them as typing', async () => {
  const theo = await addOtherPerson(server, 'theo');
  await theo.request('POST', '/api/friends/request', { userName: 'maya' });
  const { acceptFriend, friends } = await import('../people/friends.ts');
  await acceptFriend(theo.id);
  await friends.reload();
  // Theo's list of friends gives him Maya's id, which he needs to start the conversation.
  const [maya] = (await theo.request('GET', '/api/friends')).body;
  const { id } = (await theo.request('POST', '/api/dms', { userId: maya.id })).body;
  await theo.hub.invoke('DirectTyping', id);
  await theo.hub.invoke('SendDirectMessage', id, 'Found you!', null, null);
  // Comparing the whole array also shows that typing and accepting the friend caused no
  // notification.
  await vi.waitFor(() => expect(shown).toEqual(['theo: Found you!']));
  expect(state().typing[id] ?? []).toEqual([]);
});

test('counts and notifies about messages until the user sees the conversation', async () => {
  await sendMessage('one');
  await waitForText('one');
  expect([shown, state().unread[convo]]).toEqual([['sam: one'], 1]);

  focus.setVisibleConversation(convo);
  window.dispatchEvent(new Event('focus'));
  const opened = state().selectConvo(convo);
  // selectConvo is still loading here. It checks again afterwards whether the conversation is
  // seen, finds the window in the background and leaves the message unread.
  window.dispatchEvent(new Event('blur'));
  await opened;
  expect([state().unread[convo], await countForMaya()]).toEqual([1, 1]);

  window.dispatchEvent(new Event('focus'));
  // Stands for what the page does when the window gets the focus back. The event alone doesn't
  // mark anything in this test.
  await state().markConvoSeen(convo);
  expect(state().unread[convo]).toBe(0);
  window.dispatchEvent(new Event('blur'));
  // The conversation is on screen, but the window is in the background.
  await sendMessage('two');
  await waitForText('two');
  expect([shown.at(-1), state().unread[convo]]).toEqual(['sam: two', 1]);

  window.dispatchEvent(new Event('focus'));
  await state().markConvoSeen(convo);
  await sendMessage('three');
  await waitForText('three');
  // Still two notifications, for "one" and "two". The third message arrived in plain view, so it
  // caused none and wasn't counted.
  expect([shown.length, state().unread[convo]]).toEqual([2, 0]);
  // The read mark is sent in the background, so the server's count may follow a little later.
  await vi.waitFor(async () => expect(await countForMaya()).toBe(0));
});

test('marks messages in the chat beside a call as read, even if no conversation is open', async () => {
  // No conversation is selected, so activeId stays null. What counts as seen depends on the
  // visible conversation and the focus instead.
  focus.setVisibleConversation(convo);
  window.dispatchEvent(new Event('focus'));
  await state().markConvoSeen(convo);
  await sendMessage('Can you hear me?');
  await waitForText('Can you hear me?');
  expect([shown, state().unread[convo] ?? 0]).toEqual([[], 0]);
  await vi.waitFor(async () => expect(await countForMaya()).toBe(0));
});

test('does not notify about or count messages in a muted conversation, and counts a buzz without a notification', async () => {
  const { useSettings } = await import('../settings/settings.ts');
  await sam.hub.invoke(
    'SendDirectMessage',
    convo,
    'Buzz',
    { url: '', name: 'buzz', type: 'application/quorvel.buzz', size: 0 },
    null,
  );
  await waitForText('Buzz');
  // A buzz counts like a message but doesn't appear among the desktop notifications.
  expect([shown, state().unread[convo]]).toEqual([[], 1]);
  useSettings.getState().update({ mutedChannels: [convo] });
  await sendMessage('psst');
  await waitForText('psst');
  expect([shown, state().unread[convo]]).toEqual([[], 1]);
  // The server also counts in muted conversations.
  state().setUnread({ [convo]: 2 }, Date.now() + 1);
  // The smaller of the server's 2 and the page's 1 is kept, so muting doesn't let the count grow.
  expect(state().unread[convo]).toBe(1);
});

test('counts only missed calls as unread, here and on the server', async () => {
  const { getHub, startHub } = await import('../hub/chatHub.ts');
  await startHub();
  // Plays one call to its end, waits for the message that it leaves in the conversation, and
  // returns the unread counts of the page and the server.
  const call = async (end: () => Promise<unknown>) => {
    const before = list().length;
    await sam.hub.invoke('StartCall', convo, false);
    await end();
    await vi.waitFor(() => expect(list()).toHaveLength(before + 1));
    return [state().unread[convo] ?? 0, await countForMaya()];
  };
  // Maya declined the call herself, so she hasn't missed it.
  expect(await call(() => getHub().invoke('DeclineCall', convo))).toEqual([0, 0]);
  // Sam gave up before Maya answered, which makes this a missed call.
  expect(await call(() => sam.hub.invoke('CancelCall', convo))).toEqual([1, 1]);
  const talk = async () => {
    await getHub().invoke('AcceptCall', convo);
    await sam.hub.invoke('JoinCall', convo);
    await sam.hub.invoke('LeaveCall', convo);
  };
  // The count is still the 1 from the cancelled call. A call that took place adds nothing.
  expect(await call(talk)).toEqual([1, 1]);
});

test('counts a message that is marked as unread, and later ones from the other person, here and on the server', async () => {
  await state().selectConvo(convo);
  await sendMessage('one');
  await sendMessage('two');
  await waitForText('two');
  await state().send(convo, 'mine');
  await sendMessage('three');
  await waitForText('three');
  await state().markConvoSeen(convo);
  const two = list().find(({ content }) => content === 'two');
  await state().selectConvo(null);
  await state().markUnread(convo, two?.id ?? 0);
  // "two" and "three" count, but Maya's own message between them doesn't.
  expect(state().unread[convo]).toBe(2);
  const { api } = await import('../requests/api.ts');
  const { conversations } = await api.getUnread();
  expect(conversations).toEqual({ [convo]: 2 });
  state().setUnread(conversations, Date.now());
  expect(state().unread[convo]).toBe(2);

  focus.setVisibleConversation(convo);
  window.dispatchEvent(new Event('focus'));
  // Maya returns from another program.
  await state().markConvoSeen(convo);
  // Merely coming back to the window must not undo the mark that Maya has just set. It holds until
  // it is released, or until she replies.
  expect(state().unread[convo]).toBe(2);
  state().releaseMarkedUnread();
  await state().markConvoSeen(convo);
  expect(state().unread[convo]).toBe(0);

  await state().markUnread(convo, two?.id ?? 0);
  await state().send(convo, 'Yes');
  await waitForText('Yes');
  // Replying clears the mark without a release, because the conversation is visible down to its
  // end.
  expect(state().unread[convo]).toBe(0);

  // While Maya reads older messages, her scheduled message is posted.
  leaveEnd();
  await sendMessage('four');
  await waitForText('four');
  await api.schedule({ conversationId: convo }, 'Happy birthday!', new Date(Date.now() + 500).toISOString());
  await vi.waitFor(() => expect(texts().at(-1)).toBe('Happy birthday!'));
  // "four" stays unread. The scheduled message is Maya's own, so it doesn't count, and it must not
  // mark earlier messages as read while she is scrolled up.
  expect(state().unread[convo]).toBe(1);
});

test('stops counting an unread message when it is deleted', async () => {
  const { useChat } = await import('./chat.ts');
  const stop = useChat.getState().start();
  await sendMessage('oops');
  await waitForText('oops');
  expect(state().unread[convo]).toBe(1);
  // The deleted message was the one counted, so nothing is left to read.
  await sam.hub.invoke('DeleteDirectMessage', convo, list()[0]?.id ?? 0);
  await vi.waitFor(() => expect(state().unread[convo] ?? 0).toBe(0));
  stop();
});

test('retries a failed page when the conversation is selected again', async () => {
  await sendMessage('hello');
  await waitForText('hello');
  const history = intercept(`/api/dms/${convo}/messages`, send => send());
  // Fails the first request, after which the others go through to the server.
  history.mockRejectedValueOnce(new Error('offline'));
  await state().selectConvo(convo);
  await state().selectConvo(convo);
  await state().selectConvo(convo);
  // The first selection fails, the second loads the page, and the third needs no request. One
  // message doesn't fill a page, so the history is complete.
  expect([history.mock.calls.length, state().historyComplete[convo]]).toEqual([2, true]);
});

test('loads missed messages on reconnect', async () => {
  await sendMessage('before');
  await waitForText('before');
  await hub.getHub().stop();
  for (let number = 1; number <= 60; number += 1) await sendMessage(`${number}`);
  await hub.startHub();
  await waitForText('60');
  // The page holds 11 to 60. Keeping "before" would have hidden the gap between it and 11.
  expect(texts()).toHaveLength(50);
  // The 11 older messages are "before" and 1 to 10.
  expect(await state().loadOlder(convo)).toBe(11);
  expect(texts().slice(0, 2)).toEqual(['before', '1']);
});

test('opening a conversation that someone else has started adds it to the list', async () => {
  const theo = await addOtherPerson(server, 'theo');
  const { id: userId } = (await sam.request('GET', '/api/dms')).body[0].user;
  const { id } = (await theo.request('POST', '/api/dms', { userId })).body;
  // The id isn't in Maya's list yet, which makes selectConvo load the list again.
  await state().selectConvo(id);
  await vi.waitFor(() => expect(all.conversationsNow().map(({ user }) => user.id)).toContain(theo.id));
});

test('keeps a conversation that was opened while the list was loading', async () => {
  const june = await addOtherPerson(server, 'june');
  let opened: string | null | undefined;
  intercept('/api/dms', async send => {
    const answer = await send();
    // Opening the conversation may request the same path and come through here again. Setting null
    // first keeps that from opening it a second time.
    if (opened === undefined) {
      opened = null;
      opened = await all.openDm(june.id);
    }
    // This answer was fetched before June's conversation existed, so the list must not simply be
    // replaced by it.
    return answer;
  });
  // Empties the list, as on startup before it is loaded.
  all.conversations.forget();
  await all.conversations.reload();
  await vi.waitFor(() =>
    expect(all.conversationsNow().map(({ user }) => user.displayName)).toEqual(['june', 'sam']),
  );
  expect(all.conversationsNow()[0]?.id).toBe(opened);
});

test('finds a known conversation without a request, and does not open it on screen', async () => {
  const paul = await addOtherPerson(server, 'paul');
  await state().selectConvo(convo);
  const opened = await all.openDm(paul.id);
  // Intercepted after the first call, so that just the second one is checked for requests.
  const dmRequests = intercept('/api/dms', send => send());
  expect(await all.openDm(paul.id)).toBe(opened);
  expect(dmRequests).not.toHaveBeenCalled();
  expect(state().activeId).toBe(convo);
});
