// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import type { LocalServer } from '../../../localserver/server.ts';
import { inviteFriend, type Person } from '../../../localserver/testPerson.ts';
import { desktopNotifications } from '../testing/desktopNotifications.ts';
import { failCalls } from '../testing/hubEvents.ts';
import { closePage, intercept, openPageOf } from '../testing/page.ts';

/**
 * The happy-dom environment provides this global. Just the method that `afterEach` needs is typed
 * here.
 */
declare const happyDOM: { waitUntilComplete(): Promise<void> };

/** Maya uses the page. Sam writes to her. */
let server: LocalServer;
let sam: Person;
/**
 * These are types alone. The modules themselves are loaded in `beforeEach`, after the page has
 * been opened for Maya.
 */
let chat: typeof import('./chat.ts')['useChat'];
let hub: typeof import('../hub/chatHub.ts');
let sounds: typeof import('../sounds/sounds.ts')['sounds'];
/** Two text channels that Maya and Sam can read. */
let general: string;
let garden: string;
let household: string;
/** Notifications on the desktop, as "title: body". */
let shown: readonly string[];

beforeEach(async () => {
  server = await openPageOf('maya');
  const { api } = await import('../requests/api.ts');
  ({ useChat: chat } = await import('./chat.ts'));
  ({ sounds } = await import('../sounds/sounds.ts'));
  hub = await import('../hub/chatHub.ts');
  const { useServers } = await import('../servers/servers.ts');
  const { useSettings } = await import('../settings/settings.ts');

  // Sam joins with an invite that Maya creates, so the page must already be open as her.
  sam = await inviteFriend(server, 'sam', (await api.createInvite()).code);
  // Creates a server as Maya, lets Sam join it, and returns the ids of the server and its first
  // text channel. Sam's joining leaves a notice in that channel. This is why both channels start
  // with one unread message, and why many tests skip the first text.
  const makeServer = async (name: string) => {
    const { id } = await useServers.getState().create(name, '#ff8552');
    const { code } = await api.createServerInvite(id);
    await sam.request('POST', '/api/servers/join', { code });
    const text = (await api.serverChannels(id)).find(({ type }) => type === 'Text');
    return [id, text?.id ?? ''] as const;
  };
  [household, general] = await makeServer('Household');
  [, garden] = await makeServer('Garden');
  // A grouped notification appears seconds later, when the next test may have started.
  useSettings.getState().update({ groupNotifications: false });
  // The array is filled while a test runs, so a test can compare it at any later point without
  // asking again.
  shown = desktopNotifications();
});
afterEach(async () => {
  // Lets background requests finish.
  await happyDOM.waitUntilComplete();
  await closePage(server);
});

const state = () => chat.getState();
/**
 * A channel without loaded messages gives an empty list, so a test can check that nothing was
 * loaded.
 */
const texts = (channelId = general) => (state().messages[channelId] ?? []).map(({ content }) => content);
/**
 * Sends through Sam's own connection. The promise settles when the server has answered Sam, which
 * says nothing about Maya's page, so tests wait for the text or the count to appear there.
 */
const sendMessage = (content: string, channelId = general) =>
  sam.hub.invoke('SendMessage', channelId, content, null, null);
/**
 * Sends one message at a time, because the tests rely on the numbers being in order. Both bounds
 * are included.
 */
async function sendMessages(from: number, to: number, channelId = general) {
  for (let number = from; number <= to; number += 1) await sendMessage(`${number}`, channelId);
}
const numbers = (from: number, to: number) =>
  Array.from({ length: to - from + 1 }, (_, index) => `${from + index}`);

/**
 * `start` returns before the store is ready, so this polls until it is. Tests that need messages
 * to arrive live call it first.
 */
async function start() {
  state().start();
  await vi.waitFor(() => expect(state().ready).toBe(true));
}

/** Opens a channel like the workspace does, with its end visible. */
async function open(channelId: string) {
  state().setActiveChannel(channelId);
  state().markEndVisible(channelId);
  // Loading and joining run side by side, so either may finish first, as in the app.
  await Promise.all([state().loadHistory(channelId), state().join(channelId)]);
}

test('loads the history page by page, and keeps only the newest page when the user opens another channel', async () => {
  // The first message is the notice that Sam has joined.
  await sendMessages(1, 119);
  const history = intercept(`/api/channels/${general}/messages`, send => send());
  // Two loads at the same moment must share one request.
  await Promise.all([state().loadHistory(general), state().loadHistory(general)]);
  expect(history).toHaveBeenCalledTimes(1);
  // A page holds 50 messages. Of the 120 in the channel (the notice and 1 to 119), the newest page
  // is 70 to 119.
  expect(texts()).toEqual(numbers(70, 119));
  // The array awaits its calls in order. The first brings 20 to 69, the second the notice and 1 to
  // 19, which makes 50 and 20.
  expect([await state().loadOlder(general), await state().loadOlder(general)]).toEqual([50, 20]);
  expect([texts().length, state().historyComplete[general]]).toEqual([120, true]);
  expect(await state().loadOlder(general)).toBe(0);
  // The pages of 50, 50 and 20 messages took one request each. The call that returned 0 took none,
  // since the history was already complete.
  expect(history).toHaveBeenCalledTimes(3);

  state().setActiveChannel(general);
  // The window loses focus. Nothing on screen may change.
  state().setActiveChannel(null);
  expect(texts()).toHaveLength(120);
  // Opening another channel cuts the list to its newest 50. The history must then count as
  // incomplete again, or `loadOlder` would refuse to bring back what was cut.
  state().setActiveChannel(garden);
  expect([texts().length, state().historyComplete[general]]).toEqual([50, false]);
  expect(await state().loadOlder(general)).toBe(50);
});

test('leaves no gap when an older page arrives after the list was cut', async () => {
  await sendMessages(1, 160);
  await open(general);
  await state().loadOlder(general);
  // The older page, 11 to 60, is fetched first, and the list is cut to 111 to 160 before the store
  // receives it. Putting that page in front would lose 61 to 110.
  intercept(`/api/channels/${general}/messages`, async send => {
    const page = await send();
    state().setActiveChannel(garden);
    return page;
  });
  await state().loadOlder(general);
  // The result must be the 50 messages directly before the cut list, followed by the list itself.
  expect(texts()).toEqual(numbers(61, 160));
});

test('loads a history again after a failure', async () => {
  await sendMessage('hello');
  let fails = true;
  // Only the first request fails. Later ones reach the server.
  intercept(`/api/channels/${general}/messages`, send => {
    if (!fails) return send();
    fails = false;
    return Promise.reject(new Error('offline'));
  });
  // The failed load resolves instead of rejecting, and must not leave the channel marked as
  // loaded, or the second call would do nothing.
  await state().loadHistory(general);
  expect(texts()).toEqual([]);
  await state().loadHistory(general);
  expect(texts().at(-1)).toBe('hello');
});

test('lists a message once if it arrives live while its page is loading, and reuses unchanged messages', async () => {
  await start();
  await sendMessage('one');
  // The channel must be joined before its history loads, so that messages can arrive live during
  // the request.
  await state().join(general);
  // 'two' is sent before the request goes out, so it comes both live and in the page. 'three' is
  // sent after the page was fetched, so it comes live only and must survive the merge.
  const history = intercept(`/api/channels/${general}/messages`, async send => {
    await sendMessage('two');
    const page = await send();
    await sendMessage('three');
    await vi.waitFor(() => expect(texts().at(-1)).toBe('three'));
    return page;
  });
  await state().loadHistory(general);
  expect(texts().slice(1)).toEqual(['one', 'two', 'three']);

  history.mockImplementation(send => send());
  // `toBe` and `===` compare references. A resync that brings nothing new must keep the same
  // array, and a new message must leave the earlier message objects as they were.
  const before = state().messages[general];
  await state().resync();
  expect(state().messages[general]).toBe(before);
  await state().send(general, 'four');
  await vi.waitFor(() => expect(texts().at(-1)).toBe('four'));
  expect(
    state()
      .messages[general]?.slice(0, -1)
      .every((message, index) => message === before?.[index]),
  ).toBe(true);
});

test('shows replies, and edits, pins, reactions and deletions of a message', async () => {
  await start();
  await open(general);
  await state().send(general, 'Diner?');
  await vi.waitFor(() => expect(texts().at(-1)).toBe('Diner?'));
  // Reads the last message from the store on every call, so it follows updates. Once the reply has
  // arrived, the original is the last but one.
  const message = () => state().messages[general]?.at(-1);
  const id = message()?.id ?? 0;

  await state().edit(id, 'Dinner?');
  await state().pin(id, true);
  await sam.hub.invoke('AddReaction', id, '🍕');
  await vi.waitFor(() =>
    expect(message()).toMatchObject({
      content: 'Dinner?',
      isPinned: true,
      reactions: [{ emoji: '🍕', userIds: [sam.id] }],
    }),
  );
  // The last argument is the id of the message that this one replies to, which raises the
  // `replyCount` of the original to 1.
  await sam.hub.invoke('SendMessage', general, 'Yes!', null, id);
  await vi.waitFor(() => expect(texts().at(-1)).toBe('Yes!'));
  expect(state().messages[general]?.at(-2)?.replyCount).toBe(1);
  // Deleting the original leaves its reply in the list.
  await state().remove(general, id);
  await vi.waitFor(() => expect(texts().slice(1)).toEqual(['Yes!']));
});

test('shows the votes and added options of a poll, and when it has ended', async () => {
  await start();
  await open(general);
  await state().createPoll(general, 'Soup or pie?', ['Soup', 'Pie'], true, null);
  const poll = () => state().messages[general]?.at(-1)?.poll;
  // Turns the options into short texts such as "Pie 2", so that one comparison covers the order,
  // the names and the number of voters.
  const votes = () => poll()?.options.map(({ text, voterIds }) => `${text} ${voterIds.length}`);
  await vi.waitFor(() => expect(votes()).toEqual(['Soup 0', 'Pie 0']));

  const { id = '', options = [] } = poll() ?? {};
  // Sam and Maya both vote for the second option, so Pie reaches 2, while the option added
  // afterwards starts at 0.
  await sam.hub.invoke('VotePoll', id, options[1]?.id ?? '');
  await state().votePoll(id, options[1]?.id ?? '');
  await state().addPollOption(id, 'Both');
  await vi.waitFor(() => expect(votes()).toEqual(['Soup 0', 'Pie 2', 'Both 0']));
  await state().endPoll(id);
  await vi.waitFor(() => expect(poll()?.closed).toBe(true));
});

test('loads the newest messages on reconnect, and leaves no gap before them', async () => {
  await start();
  await sendMessages(1, 10);
  await open(general);
  // Everything from 11 to 80 is sent while the page is disconnected, so it can reach the page only
  // by loading.
  await hub.getHub().stop();
  expect(state().connected).toBe(false);
  await sendMessages(11, 80);

  // One more message arrives live before the missed ones are loaded.
  intercept(`/api/channels/${general}/messages`, async send => {
    // The check keeps '81' from being sent again if the history is requested more than once.
    if (!texts().includes('81')) await sendMessage('81');
    await vi.waitFor(() => expect(texts()).toContain('81'));
    return send();
  });
  await hub.startHub();
  // The newest page is 32 to 81. The old list ended at 10, so keeping it would hide the gap from
  // 11 to 31. It is dropped, and the history counts as incomplete.
  await vi.waitFor(() => expect(texts()).toEqual(numbers(32, 81)));
  expect(state()).toMatchObject({ connected: true, historyComplete: { [general]: false } });
  // This page brings the notice and 1 to 31, after which nothing is missing.
  await state().loadOlder(general);
  expect(texts().slice(1)).toEqual(numbers(1, 81));
});

test('reconnects by itself after a broken connection, and loads the missed messages', async () => {
  await start();
  await open(general);
  // Just the timeouts are faked, so the test can skip the wait before the page reconnects. Network
  // traffic still runs in real time.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  server.hangUp();
  await vi.waitFor(() =>
    expect([hub.getHub().state, sam.hub.state]).toEqual(['Disconnected', 'Disconnected']),
  );
  // Sam's connection is started by hand. Nothing in the test starts Maya's, since the page has to
  // do that itself.
  await sam.hub.start();
  await sendMessage('Are you there?');
  expect(state().connected).toBe(false);
  await vi.advanceTimersByTimeAsync(1_000);
  await vi.waitFor(() => expect(texts().at(-1)).toBe('Are you there?'));
  // The earlier message could have come from loading the history. This one arrives afterwards,
  // which shows that the channel has been joined again too.
  await sendMessage('There you are.');
  await vi.waitFor(() => expect(texts().at(-1)).toBe('There you are.'));
  expect(state().connected).toBe(true);
});

test('loads messages that were sent between loading a channel and joining it', async () => {
  // The hub isn't started yet, so the history is loaded but the next message can't arrive live.
  // `start` has to fetch it.
  await open(general);
  await sendMessage('before the hub was up');
  await start();
  await vi.waitFor(() => expect(texts().at(-1)).toBe('before the hub was up'));

  await state().loadHistory(garden);
  await sendMessage('before the channel was joined', garden);
  await state().join(garden);
  // There is no waiting here: when `join` resolves, the messages missed since the history was
  // loaded must already be in the list.
  expect(texts(garden).at(-1)).toBe('before the channel was joined');
  await sendMessage('live');
  await vi.waitFor(() => expect(texts().at(-1)).toBe('live'));
});

/** Opens a channel on Sam's server as Maya, who then looks at another channel. */
async function openAttic() {
  const attic = `/api/servers/${(await sam.request('POST', '/api/servers', { name: 'Attic', iconColor: '#ff8552' })).body.id}`;
  const { api } = await import('../requests/api.ts');
  // Requests a new invite on each call, so a test can use it again after Maya has lost her
  // membership.
  const join = async () => api.joinServer((await sam.request('POST', `${attic}/invites`)).body.code);
  await join();
  const [{ id: beams }] = (await sam.request('GET', `${attic}/channels`)).body;
  // The tests take the permissions away from the first role in the list, and its original value is
  // kept here to restore them.
  const [member] = (await sam.request('GET', `${attic}/roles`)).body;
  await start();
  await open(beams);
  // With another channel active, messages in the attic count as unread, although its history stays
  // loaded.
  state().setActiveChannel(general);
  return {
    attic,
    beams,
    join,
    removePermissions: () => sam.request('PATCH', `${attic}/roles/${member.id}`, { permissions: 0 }),
    restorePermissions: () =>
      sam.request('PATCH', `${attic}/roles/${member.id}`, { permissions: member.permissions }),
  };
}

/**
 * When the first ping returns, the page has received the event. When the second one returns, the server has answered the
 * requests that the page sent because of the event.
 */
async function waitForEvent() {
  await hub.pingHub();
  await hub.pingHub();
}

test('loads messages that were sent while the user had no permission to read the channel', async () => {
  const { beams, removePermissions, restorePermissions } = await openAttic();
  await removePermissions();
  // The page must have handled the loss of the permission before Sam writes. Otherwise the message
  // might still arrive live, and the test would prove nothing.
  await waitForEvent();
  await sendMessage('Soup is ready', beams);
  await restorePermissions();
  await vi.waitFor(() => expect(texts(beams)).toContain('Soup is ready'));
  await vi.waitFor(() => expect(state().unread[beams]).toBe(1));
});

test('keeps a channel live if the permission to read it is removed and immediately restored', async () => {
  const { beams, removePermissions, restorePermissions } = await openAttic();
  await removePermissions();
  // There is deliberately no wait after the removal, so the page may still be handling it when the
  // permission returns. The later removal work must not leave the channel unjoined.
  await restorePermissions();
  await waitForEvent();
  await sendMessage('Soup is ready', beams);
  await vi.waitFor(() => expect(texts(beams)).toContain('Soup is ready'));
});

/** Delays the server's response to joining a channel until the returned function is called. */
function holdJoining(channelId: string): () => void {
  const connection = hub.getHub();
  // Takes the real method before the spy replaces it. Calling `connection.invoke` inside the mock
  // would call the mock again.
  const { invoke } = connection;
  // The promise runs its callback at once, so `answer` already holds the real `resolve` when it is
  // returned.
  let answer: () => void = () => undefined;
  const isAnswered = new Promise<void>(resolve => {
    answer = resolve;
  });
  vi.spyOn(connection, 'invoke').mockImplementation(async (...call) => {
    // Only joining this one channel waits. Other calls, including joins of other channels, go
    // straight through.
    if (call[0] === 'JoinChannel' && call[1] === channelId) await isAnswered;
    return invoke.apply(connection, call);
  });
  return answer;
}

test('joins a channel that is loaded while others are being joined', async () => {
  for (const id of [garden, general]) await state().join(id);
  // Garden's join stays unanswered while the history of the other channel loads, so a store that
  // handles joins strictly one after another could miss that channel.
  const answer = holdJoining(garden);
  await start();
  await state().loadHistory(general);
  answer();
  // The page doesn't tell when it has joined, so a new message is sent on each attempt until one
  // arrives live.
  await vi.waitFor(async () => {
    await sendMessage('Soup?');
    expect(texts()).toContain('Soup?');
  });
});

test('loads messages sent while the user had no permission, even if the server is slow to answer for other channels', async () => {
  await state().join(garden);
  const { beams, removePermissions, restorePermissions } = await openAttic();
  // Garden was joined earlier, so the page may join it again when permissions change. Its answer
  // is held until the permission for the attic has been lost and restored, and the missed message
  // must load all the same.
  const answer = holdJoining(garden);
  await removePermissions();
  await waitForEvent();
  await sendMessage('Soup is ready', beams);
  await restorePermissions();
  await waitForEvent();
  answer();
  await vi.waitFor(() => expect(texts(beams)).toContain('Soup is ready'));
});

test('loads messages that were sent during a ban, once the user has joined the server again', async () => {
  const { attic, beams, join } = await openAttic();
  const { useAuth } = await import('../session/auth.ts');
  const maya = useAuth.getState().user?.id;
  await sam.request('POST', `${attic}/moderation/members/${maya}/ban`, {});
  await waitForEvent();
  await sendMessage('Soup is ready', beams);
  // The ban is still in force here. Joining must work only after it has been lifted.
  await expect(join()).rejects.toThrow('banned');
  await sam.request('DELETE', `${attic}/moderation/bans/${maya}`);
  await join();
  await vi.waitFor(() => expect(texts(beams)).toContain('Soup is ready'));
  // The message sent during the ban can come from loading. This one must arrive live, so the
  // channel has to be joined again as well.
  await sendMessage('Soup is cold', beams);
  await vi.waitFor(() => expect(texts(beams).at(-1)).toBe('Soup is cold'));
});

test('recovers from a failed start', async () => {
  await sendMessage('unread');
  vi.spyOn(console, 'error').mockImplementation(() => undefined);
  // The end of the test would wait for the timeouts of abort signals.
  vi.spyOn(AbortSignal, 'timeout').mockReturnValue(new AbortController().signal);
  const { setAccessToken } = await import('../requests/session/tokens.ts');
  // By its expiry time the token is good for another minute, so the page sends it and learns from
  // the server's refusal that it doesn't work.
  setAccessToken('expired', Date.now() + 60_000);
  state().start();
  await hub.startHub();
  await vi.waitFor(() => expect(state()).toMatchObject({ connected: true, ready: true }));
  // The notice and 'unread' make 2, so the counts were loaded despite the failed start.
  await vi.waitFor(() => expect(state().unread[general]).toBe(2));
});

test('loads the unread counts before the hub connects', async () => {
  // The connection never finishes starting, so the counts must come from an ordinary request that
  // doesn't wait for it.
  vi.spyOn(hub.getHub(), 'start').mockReturnValue(new Promise(() => undefined));
  state().start();
  await vi.waitFor(() => expect(state().unread).toEqual({ [general]: 1, [garden]: 1 }));
  expect(state().connected).toBe(false);
});

test('counts and notifies about messages in other channels, and marks those in the open channel as read', async () => {
  const mention = vi.spyOn(sounds, 'mention');
  const { useSettings } = await import('../settings/settings.ts');
  await (await import('../servers/serverLists.ts')).loadList(household, 'channels');
  await start();
  await state().seedUnread();
  expect(state().unread).toEqual({ [general]: 1, [garden]: 1 });
  await state().join(general);
  await open(garden);
  expect(state().unread[garden]).toBe(0);

  await sendMessage('hello');
  await vi.waitFor(() => expect(state().unread[general]).toBe(2));
  // Muting holds back 'not now' but not a mention, so the count goes from 2 to 3 rather than 4.
  // The name in a mention matches in any case.
  useSettings.getState().update({ mutedChannels: [general] });
  await sendMessage('not now');
  await sendMessage('@MAYA look');
  await vi.waitFor(() => expect(state().unread[general]).toBe(3));
  expect(shown).toEqual(['sam · Household: hello', 'sam mentioned you · Household: @MAYA look']);
  expect(mention).toHaveBeenCalledTimes(1);

  // In the open channel a mention still plays its sound, but it shows no notification and adds
  // nothing to the count.
  await sendMessage('@maya here', garden);
  await vi.waitFor(() => expect(mention).toHaveBeenCalledTimes(2));
  expect([shown.length, state().unread[garden]]).toEqual([2, 0]);
  const { api } = await import('../requests/api.ts');
  // The server doesn't leave out the muted message: the notice and three messages make 4.
  await vi.waitFor(async () => expect((await api.getUnread()).channels).toEqual({ [general]: 4 }));
});

test('shows a notification without the message for a channel that was never opened', async () => {
  await (await import('../servers/serverLists.ts')).loadList(household, 'channels');
  await start();
  // The channel isn't joined, so the page learns that something happened but not what was written.
  // Nothing may be added to the list of messages.
  await sendMessage('psst');
  await vi.waitFor(() => expect(shown).toEqual(['New message · Household: New activity in a channel']));
  expect(texts()).toEqual([]);
});

test('an older unread count does not mark a channel as unread again', async () => {
  await start();
  // Waits for the counts that `start` requests, so that the interception below applies to the
  // later request alone.
  await vi.waitFor(() => expect(state().unread).toEqual({ [general]: 1, [garden]: 1 }));
  await state().join(general);
  intercept('/api/me/unread', async send => {
    // The server has counted one message in each channel. Then garden is read and a new message
    // arrives, so the answer is out of date when the store gets it. Applying it as it is would
    // give 1 and 1 instead of 0 and 2.
    const counted = await send();
    await state().markChannelAsRead(garden);
    await sendMessage('new');
    await vi.waitFor(() => expect(state().unread[general]).toBe(2));
    return counted;
  });
  await state().seedUnread();
  expect([state().unread[garden] ?? 0, state().unread[general]]).toEqual([0, 2]);
});

test('also counts messages that arrive while the server is counting, or while a channel is being joined', async () => {
  const counting = intercept('/api/me/unread', async send => {
    const counted = await send();
    if (counting.mock.calls.length === 1) {
      await sendMessages(1, 3);
      // The page reaches 3 here, not 4, because the answer that includes the notice is still being
      // held back.
      await vi.waitFor(() => expect(state().unread[general]).toBe(3));
    }
    return counted;
  });
  await start();
  // The count of 1 from the server and the 3 messages that arrived meanwhile must be added up.
  await vi.waitFor(() => expect(state().unread[general]).toBe(4));

  const invoke = hub.getHub().invoke.bind(hub.getHub());
  // Replaces one call, the join, and sends a message just before it goes out. That message must be
  // counted exactly once, whether it arrives as activity or is found when joining.
  vi.spyOn(hub.getHub(), 'invoke').mockImplementationOnce(async () => {
    await sendMessage('one more');
    await invoke('JoinChannel', general);
  });
  await state().join(general);
  expect(state().unread[general]).toBe(5);
});

test('counts messages as unread while the end of the channel is not visible, even before the channel is joined', async () => {
  await start();
  state().setActiveChannel(general);
  // `markEndVisible` returns a function that takes the mark back, as when the user scrolls up.
  const leaveEnd = state().markEndVisible(general);
  await state().loadHistory(general);
  await vi.waitFor(() => expect(state().unread[general]).toBe(0));
  leaveEnd();
  await sendMessage('one more');
  await vi.waitFor(() => expect(state().unread[general]).toBe(1));
  // Joining loads what was missed, and must neither count the message a second time nor mark it as
  // read.
  await state().join(general);
  expect(state().unread[general]).toBe(1);
});

test('marks a channel as read on the server once its end is visible, even if this page has no unread count for it', async () => {
  const { api } = await import('../requests/api.ts');
  // The server leaves out channels without unread messages, so `undefined` means that the channel
  // has been read.
  const onServer = async () => (await api.getUnread()).channels[general];
  const readRequest = intercept(`/api/channels/${general}/read`, send => send());
  await start();
  await sendMessage('one more');
  state().setActiveChannel(general);
  await state().loadHistory(general);
  // Opening and loading the channel isn't enough to mark it as read. The notice and the message
  // stay unread until the end is visible.
  expect(await onServer()).toBe(2);
  // This page has no unread count for muted channels.
  chat.setState({ unread: {} });
  // The first round must tell the server, although the page knows of nothing unread. The other two
  // find nothing new and must not send the request again.
  for (let times = 0; times < 3; times += 1) {
    const leaveEnd = state().markEndVisible(general);
    await vi.waitFor(async () => expect(await onServer()).toBeUndefined());
    leaveEnd();
  }
  expect(readRequest).toHaveBeenCalledTimes(1);
});

test('marks a channel as read even if the user is not allowed to load its history, and shows live messages', async () => {
  const { api } = await import('../requests/api.ts');
  const onServer = async () => (await api.getUnread()).channels[general];
  await start();
  await vi.waitFor(() => expect(state().unread[general]).toBe(1));
  let mayRead = false;
  intercept(`/api/channels/${general}/messages`, async send =>
    mayRead ? send() : new Response('{}', { status: 403 }),
  );
  await open(general);
  state().markEndVisible(general);
  await vi.waitFor(async () => expect([state().unread[general], await onServer()]).toEqual([0, undefined]));
  await sendMessage('live');
  // The list holds just the live message, since the history was refused. Messages that arrive live
  // must not depend on a loaded page.
  await vi.waitFor(() => expect(texts()).toEqual(['live']));
  await vi.waitFor(async () => expect([state().unread[general], await onServer()]).toEqual([0, undefined]));

  // Returning to the channel must try the history again. More than one text shows that the page
  // was loaded, as the live message alone makes one.
  mayRead = true;
  state().setActiveChannel(null);
  state().setActiveChannel(general);
  await vi.waitFor(() => expect(texts().length).toBeGreaterThan(1));
});

test('counts messages that arrive while a channel is opening as unread, until its end is visible', async () => {
  await start();
  await vi.waitFor(() => expect(state().unread[general]).toBe(1));
  const { getChannelConversation } = await import('./channelConversation.ts');
  const { api } = await import('../requests/api.ts');
  const conversation = getChannelConversation(general);
  let onServer: number | undefined;
  intercept(`/api/channels/${general}/messages`, async send => {
    // Holds the history back until both messages are counted: the notice and two messages make 3.
    await vi.waitFor(() => expect(state().unread[general]).toBe(3));
    onServer = (await api.getUnread()).channels[general];
    return send();
  });
  state().setActiveChannel(general);
  // This must not be awaited yet. The history waits for the two messages sent below, so awaiting
  // it here would never end.
  const opening = conversation.open();
  await sendMessage('one');
  await sendMessage('two');
  await opening;
  // Neither the page nor the server may treat the channel as read merely because it is opening.
  expect([onServer, conversation.unread()]).toEqual([3, 3]);
  conversation.markEndVisible();
  await vi.waitFor(async () => expect((await api.getUnread()).channels[general]).toBeUndefined());
  expect(state().unread[general]).toBe(0);
});

test('counts new entries of a table as unread until the channel is opened, here or on another device', async () => {
  const { api } = await import('../requests/api.ts');
  const path = `/api/channels/${garden}/table/`;
  const columns = [{ id: 'title', name: 'Title', type: 'text', options: [] }] as const;
  await api.configureChannelTable(garden, { enabled: true, revision: 0, maxRows: 9, columns });
  const addEntry = (title: string) =>
    sam.request('POST', `${path}rows`, { schemaRevision: 1, cells: { title } });
  await start();
  await open(general);
  await addEntry('Soup, the movie');
  // The first message is the notice that Sam has joined.
  await vi.waitFor(() => expect(state().unread[garden]).toBe(2));
  // Another device reads the channel.
  await api.markChannelRead(garden, 0);
  await state().seedUnread();
  expect(state().unread[garden] ?? 0).toBe(0);

  await addEntry('The Lamp');
  await vi.waitFor(() => expect(state().unread[garden]).toBe(1));
  // The server must agree with the count kept by the page: one new entry since the other device
  // read the channel.
  await state().seedUnread();
  expect(state().unread[garden]).toBe(1);

  await open(garden);
  const marked = intercept(`/api/channels/${garden}/read`, send => send());
  await addEntry('Small Hours');
  // Moving on before this request has finished could let the server count the entry as unread.
  await vi.waitFor(() => expect(marked).toHaveResolved());
  // With garden no longer open, its count can't be 0 just because the user is looking at it.
  await open(general);
  await state().seedUnread();
  expect(state().unread[garden] ?? 0).toBe(0);
});

test('while something is unread, requests the counts every minute and when the user returns, since another device may have read it', async () => {
  // The intervals must be faked before `start`, or the store would set up its repeated request
  // with the real clock.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
  onTestFinished(() => void vi.useRealTimers());
  await start();
  await vi.waitFor(() => expect(state().unread[garden]).toBe(1));
  const seedUnread = vi.fn(async () => undefined);
  chat.setState({ seedUnread });
  vi.advanceTimersByTime(60_000);
  expect(seedUnread).toHaveBeenCalled();
  seedUnread.mockClear();
  window.dispatchEvent(new Event('focus'));
  await vi.waitFor(() => expect(seedUnread).toHaveBeenCalled());
  seedUnread.mockClear();
  // With nothing unread, another minute must pass without a request.
  chat.setState({ unread: {} });
  vi.advanceTimersByTime(60_000);
  expect(seedUnread).not.toHaveBeenCalled();
});

test('drops a pending jump when another channel is opened', () => {
  state().setJumpTarget({ channelId: general, messageId: 1 });
  // Losing focus sets the active channel to null, and coming back sets it again. Neither may drop
  // the jump. Only a different channel does.
  state().setActiveChannel(null);
  state().setActiveChannel(general);
  expect(state().jumpTarget).toEqual({ channelId: general, messageId: 1 });
  state().setActiveChannel(garden);
  expect(state().jumpTarget).toBeNull();
});

test('marking an unopened channel as read leaves later messages unread', async () => {
  await start();
  await vi.waitFor(() => expect(state().unread[general]).toBe(1));
  // 'later' is sent after the page has decided to mark the channel as read, but before the server
  // gets the request. Only the notice may be marked, so the count stays at 1.
  intercept(`/api/channels/${general}/read`, async send => {
    await sendMessage('later');
    return send();
  });
  await state().markChannelAsRead(general);
  await state().seedUnread();
  await vi.waitFor(() => expect(state().unread[general]).toBe(1));
});

test('stops counting the unread messages of a deleted channel', async () => {
  await start();
  await vi.waitFor(() => expect(state().unread).toEqual({ [general]: 1, [garden]: 1 }));
  const { api } = await import('../requests/api.ts');
  await api.deleteChannel(household, general);
  // The channel's entry must disappear altogether, not merely drop to 0.
  await vi.waitFor(() => expect(state().unread).toEqual({ [garden]: 1 }));
});

test('rejects if a message could not be sent', async () => {
  await start();
  failCalls(hub.getHub(), method => method === 'SendMessage');
  await expect(state().send(general, 'lost?')).rejects.toThrow();
  // A message that failed to send must not remain in the list as if it had been sent.
  expect(texts()).toEqual([]);
});

test('rejects only the messages that slow mode refuses, with the reason', async () => {
  const { body: slowServer } = await sam.request('POST', '/api/servers', {
    name: 'Slow',
    iconColor: '#ff8552',
  });
  const path = `/api/servers/${slowServer.id}`;
  const { body: channels } = await sam.request('GET', `${path}/channels`);
  const slow = channels.find((channel: { type: string }) => channel.type === 'Text').id;
  await sam.request('PUT', `${path}/moderation/channels/${slow}/slowmode`, { seconds: 60 });
  const { api } = await import('../requests/api.ts');
  await api.joinServer((await sam.request('POST', `${path}/invites`)).body.code);
  await start();
  await state().join(slow);

  // All three are sent without waiting for each other. `allSettled` keeps their order, so the
  // outcomes show that the first was accepted and the others were refused, each with its own
  // result.
  const outcomes = await Promise.allSettled(['one', 'two', 'three'].map(text => state().send(slow, text)));
  expect(outcomes.map(({ status }) => status)).toEqual(['fulfilled', 'rejected', 'rejected']);
  // Forwarding falls under the same limit, and its error carries the server's reason.
  await expect(state().forward(slow, 'four', null, 'Sam')).rejects.toThrow(
    'Slowmode is on. Wait 60 more seconds.',
  );
  // The refusal in one channel must not affect sending in another.
  await expect(state().send(general, 'elsewhere')).resolves.toBeUndefined();
  expect(texts(slow)).toContain('one');
});

test('shows someone as typing until four seconds after the last event, or until their message arrives', async () => {
  await start();
  await state().join(general);
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const typing = async () => {
    await sam.hub.invoke('Typing', general);
    await sam.hub.invoke('GetActiveCall');
  };
  await typing();
  await vi.waitFor(() => expect(state().typing[general]).toEqual([sam.id]));
  vi.advanceTimersByTime(3_900);
  expect(state().typing[general]).toEqual([sam.id]);
  // 3,900 and 100 milliseconds make the full four seconds, so the name must still be there just
  // before and gone now.
  vi.advanceTimersByTime(100);
  expect(state().typing[general]).toEqual([]);

  await typing();
  await vi.waitFor(() => expect(state().typing[general]).toEqual([sam.id]));
  // The message itself must clear the name, without the four seconds passing.
  await sendMessage('Done.');
  await vi.waitFor(() => expect(texts()).toContain('Done.'));
  expect(state().typing[general]).toEqual([]);
});

test('does not notify, count or show typing for a blocked person, whether or not the channel is joined', async () => {
  await start();
  await vi.waitFor(() => expect(state().unread).toEqual({ [general]: 1, [garden]: 1 }));
  // General is joined and garden is not, so the messages below reach the page in both ways: with
  // their content and as mere activity.
  await state().join(general);
  const { block } = await import('../people/blocks.ts');
  const { api } = await import('../requests/api.ts');
  await block(sam.id);
  // The only unread messages were the notices that Sam has joined.
  await vi.waitFor(() => expect(state().unread).toEqual({}));

  await sam.hub.invoke('Typing', general);
  await sendMessage('@maya look');
  await sendMessage('@maya look', garden);
  // A blocked person's message is still added to the list. It only causes no count, notification
  // or typing.
  await vi.waitFor(() => expect(texts()).toContain('@maya look'));
  // The wait above covers general alone. Once the ping returns, the page has also received the
  // event for garden, so the checks below can't pass too early.
  await hub.pingHub();
  expect([shown, state().unread, state().typing[general] ?? []]).toEqual([[], {}, []]);
  expect((await api.getUnread()).channels).toEqual({});
});
