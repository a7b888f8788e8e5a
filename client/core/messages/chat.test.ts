// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import type { LocalServer } from '../../../localserver/server.ts';
import { inviteFriend, type Person } from '../../../localserver/testPerson.ts';
import { createSubmission } from '../requests/makeOnce.ts';
import { desktopNotifications } from '../testing/desktopNotifications.ts';
import { closePage, intercept, openPageOf } from '../testing/page.ts';

declare const happyDOM: { waitUntilComplete(): Promise<void> };

/** Maya's page, and Sam who writes to her. */
let server: LocalServer;
let sam: Person;
let chat: typeof import('./chat.ts')['useChat'];
let hub: typeof import('../hub/chatHub.ts');
let sounds: typeof import('../sounds/sounds.ts')['sounds'];
/** A text channel that both are in, and another one. */
let general: string;
let garden: string;
let household: string;
/** What the desktop showed, as "title: body". */
let shown: readonly string[];

beforeEach(async () => {
  server = await openPageOf('maya');
  const { api } = await import('../requests/api.ts');
  ({ useChat: chat } = await import('./chat.ts'));
  ({ sounds } = await import('../sounds/sounds.ts'));
  hub = await import('../hub/chatHub.ts');
  const { useServers } = await import('../servers/servers.ts');
  const { useSettings } = await import('../settings/settings.ts');

  sam = await inviteFriend(server, 'sam', (await api.createInvite()).code);
  const makeServer = async (name: string) => {
    const { id } = await useServers.getState().create(createSubmission(), name, '#ff8552');
    const { code } = await api.createServerInvite(id);
    await sam.request('POST', '/api/servers/join', { code });
    const text = (await api.serverChannels(id)).find(({ type }) => type === 'Text');
    return [id, text?.id ?? ''] as const;
  };
  [household, general] = await makeServer('Household');
  [, garden] = await makeServer('Garden');
  // A group is told of seconds later, when the next test may have begun.
  useSettings.getState().update({ groupNotifications: false });
  shown = desktopNotifications();
});
afterEach(async () => {
  // What the page asks for in passing still gets its answer.
  await happyDOM.waitUntilComplete();
  await closePage(server);
});

const state = () => chat.getState();
const texts = (channelId = general) => (state().messages[channelId] ?? []).map(({ content }) => content);
const say = (content: string, channelId = general) =>
  sam.hub.invoke('SendMessage', channelId, content, null, null);
async function sayMany(from: number, to: number, channelId = general) {
  for (let number = from; number <= to; number += 1) await say(`${number}`, channelId);
}
const numbers = (from: number, to: number) =>
  Array.from({ length: to - from + 1 }, (_, index) => `${from + index}`);

async function start() {
  state().start();
  await vi.waitFor(() => expect(state().ready).toBe(true), 5_000);
}

/** Opens a channel as the workspace does, at its end. */
async function open(channelId: string) {
  state().setActiveChannel(channelId);
  state().followChat(channelId);
  await Promise.all([state().loadHistory(channelId), state().join(channelId)]);
}

test('history comes page by page, and a channel that is left keeps its newest page', async () => {
  // The first message tells that Sam has joined.
  await sayMany(1, 119);
  const history = intercept(`/api/channels/${general}/messages`, send => send());
  await Promise.all([state().loadHistory(general), state().loadHistory(general)]);
  expect(history).toHaveBeenCalledTimes(1);
  expect(texts()).toEqual(numbers(70, 119));
  expect([await state().loadOlder(general), await state().loadOlder(general)]).toEqual([50, 20]);
  expect([texts().length, state().historyComplete[general]]).toEqual([120, true]);
  expect(await state().loadOlder(general)).toBe(0);
  expect(history).toHaveBeenCalledTimes(3);

  state().setActiveChannel(general);
  // The window loses the focus: nothing on screen may change.
  state().setActiveChannel(null);
  expect(texts()).toHaveLength(120);
  state().setActiveChannel(garden);
  expect([texts().length, state().historyComplete[general]]).toEqual([50, false]);
  expect(await state().loadOlder(general)).toBe(50);
});

test('an older page that arrives after its list was cut leaves no hole', async () => {
  await sayMany(1, 160);
  await open(general);
  await state().loadOlder(general);
  intercept(`/api/channels/${general}/messages`, async send => {
    const page = await send();
    state().setActiveChannel(garden);
    return page;
  });
  await state().loadOlder(general);
  expect(texts()).toEqual(numbers(61, 160));
});

test('a failed history can be loaded again', async () => {
  await say('hello');
  let fails = true;
  intercept(`/api/channels/${general}/messages`, send => {
    if (!fails) return send();
    fails = false;
    return Promise.reject(new Error('offline'));
  });
  await state().loadHistory(general);
  expect(texts()).toEqual([]);
  await state().loadHistory(general);
  expect(texts().at(-1)).toBe('hello');
});

test('a message that comes live while its page is loading is listed once, and re-renders nothing else', async () => {
  await start();
  await say('one');
  await state().join(general);
  const history = intercept(`/api/channels/${general}/messages`, async send => {
    await say('two');
    const page = await send();
    await say('three');
    await vi.waitFor(() => expect(texts().at(-1)).toBe('three'));
    return page;
  });
  await state().loadHistory(general);
  expect(texts().slice(1)).toEqual(['one', 'two', 'three']);

  history.mockImplementation(send => send());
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

test('what is changed in a message shows on both sides', async () => {
  await start();
  await open(general);
  await state().send(general, 'Diner?');
  await vi.waitFor(() => expect(texts().at(-1)).toBe('Diner?'));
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
  await sam.hub.invoke('SendMessage', general, 'Yes!', null, id);
  await vi.waitFor(() => expect(texts().at(-1)).toBe('Yes!'));
  expect(state().messages[general]?.at(-2)?.replyCount).toBe(1);
  await state().remove(general, id);
  await vi.waitFor(() => expect(texts().slice(1)).toEqual(['Yes!']));
});

test('a poll shows what both choose and add, until it is over', async () => {
  await start();
  await open(general);
  await state().createPoll(general, 'Soup or pie?', ['Soup', 'Pie'], true, null);
  const poll = () => state().messages[general]?.at(-1)?.poll;
  const votes = () => poll()?.options.map(({ text, voterIds }) => `${text} ${voterIds.length}`);
  await vi.waitFor(() => expect(votes()).toEqual(['Soup 0', 'Pie 0']));

  const { id = '', options = [] } = poll() ?? {};
  await sam.hub.invoke('VotePoll', id, options[1]?.id ?? '');
  await state().votePoll(id, options[1]?.id ?? '');
  await state().addPollOption(id, 'Both');
  await vi.waitFor(() => expect(votes()).toEqual(['Soup 0', 'Pie 2', 'Both 0']));
  await state().endPoll(id);
  await vi.waitFor(() => expect(poll()?.closed).toBe(true));
});

test('nothing said while the connection was lost is missing afterwards, however much it was', async () => {
  await start();
  await sayMany(1, 10);
  await open(general);
  await hub.getHub().stop();
  expect(state().connected).toBe(false);
  await sayMany(11, 80);

  // One more message comes live before the missed ones are loaded.
  intercept(`/api/channels/${general}/messages`, async send => {
    if (!texts().includes('81')) await say('81');
    await vi.waitFor(() => expect(texts()).toContain('81'));
    return send();
  });
  await hub.startHub();
  await vi.waitFor(() => expect(texts()).toEqual(numbers(32, 81)));
  expect(state()).toMatchObject({ connected: true, historyComplete: { [general]: false } });
  await state().loadOlder(general);
  expect(texts().slice(1)).toEqual(numbers(1, 81));
});

test('a socket that breaks off is replaced by itself, and what was said meanwhile is there', async () => {
  await start();
  await open(general);
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  server.hangUp();
  await vi.waitFor(() =>
    expect([hub.getHub().state, sam.hub.state]).toEqual(['Disconnected', 'Disconnected']),
  );
  await sam.hub.start();
  await say('Are you there?');
  expect(state().connected).toBe(false);
  await vi.advanceTimersByTimeAsync(1_000);
  await vi.waitFor(() => expect(texts().at(-1)).toBe('Are you there?'));
  await say('There you are.');
  await vi.waitFor(() => expect(texts().at(-1)).toBe('There you are.'));
  expect(state().connected).toBe(true);
});

test('what was said between the loading of a channel and the moment it comes live is not lost', async () => {
  await open(general);
  await say('before the hub was up');
  await start();
  await vi.waitFor(() => expect(texts().at(-1)).toBe('before the hub was up'));

  await state().loadHistory(garden);
  await say('before the channel was joined', garden);
  await state().join(garden);
  expect(texts(garden).at(-1)).toBe('before the channel was joined');
  await say('live');
  await vi.waitFor(() => expect(texts().at(-1)).toBe('live'));
});

/** A channel of Sam's server, which Maya has open and looks away from. */
async function openAttic() {
  const attic = `/api/servers/${(await sam.request('POST', '/api/servers', { name: 'Attic', iconColor: '#ff8552' })).body.id}`;
  const { api } = await import('../requests/api.ts');
  const join = async () => api.joinServer((await sam.request('POST', `${attic}/invites`)).body.code);
  await join();
  const [{ id: beams }] = (await sam.request('GET', `${attic}/channels`)).body;
  const [member] = (await sam.request('GET', `${attic}/roles`)).body;
  await start();
  await open(beams);
  state().setActiveChannel(general);
  return {
    attic,
    beams,
    join,
    take: () => sam.request('PATCH', `${attic}/roles/${member.id}`, { permissions: 0 }),
    giveBack: () => sam.request('PATCH', `${attic}/roles/${member.id}`, { permissions: member.permissions }),
  };
}

/** The page has heard of a change after the first ping, and asked the server after the second. */
async function heardOfIt() {
  await hub.pingHub();
  await hub.pingHub();
}

test('what was said while the right to a channel was gone is there once it is back', async () => {
  const { beams, take, giveBack } = await openAttic();
  await take();
  await heardOfIt();
  await say('Soup is ready', beams);
  await giveBack();
  await vi.waitFor(() => expect(texts(beams)).toContain('Soup is ready'));
  await vi.waitFor(() => expect(state().unread[beams]).toBe(1));
});

test('a channel stays live when the right to it is back before anything else could tell of the loss', async () => {
  const { beams, take, giveBack } = await openAttic();
  await take();
  await giveBack();
  await heardOfIt();
  await say('Soup is ready', beams);
  await vi.waitFor(() => expect(texts(beams)).toContain('Soup is ready'));
});

/** The server does not answer for a channel until the function is called that this gives. */
function holdJoining(channelId: string): () => void {
  const line = hub.getHub();
  const { invoke } = line;
  let answer: () => void = () => undefined;
  const isAnswered = new Promise<void>(resolve => {
    answer = resolve;
  });
  vi.spyOn(line, 'invoke').mockImplementation(async (...call) => {
    if (call[0] === 'JoinChannel' && call[1] === channelId) await isAnswered;
    return invoke.apply(line, call);
  });
  return answer;
}

test('a channel that is loaded while others are being joined is heard afterwards', async () => {
  for (const id of [garden, general]) await state().join(id);
  const answer = holdJoining(garden);
  await start();
  await state().loadHistory(general);
  answer();
  await vi.waitFor(async () => {
    await say('Soup?');
    expect(texts()).toContain('Soup?');
  });
});

test('what was said without the right is there even if the server is slow to answer for other channels', async () => {
  await state().join(garden);
  const { beams, take, giveBack } = await openAttic();
  const answer = holdJoining(garden);
  await take();
  await heardOfIt();
  await say('Soup is ready', beams);
  await giveBack();
  await heardOfIt();
  answer();
  await vi.waitFor(() => expect(texts(beams)).toContain('Soup is ready'));
});

test('what was said during a ban is there once one has joined the server again', async () => {
  const { attic, beams, join } = await openAttic();
  const { useAuth } = await import('../session/auth.ts');
  const maya = useAuth.getState().user?.id;
  await sam.request('POST', `${attic}/moderation/members/${maya}/ban`, {});
  await heardOfIt();
  await say('Soup is ready', beams);
  await expect(join()).rejects.toThrow('banned');
  await sam.request('DELETE', `${attic}/moderation/bans/${maya}`);
  await join();
  await vi.waitFor(() => expect(texts(beams)).toContain('Soup is ready'));
  await say('Soup is cold', beams);
  await vi.waitFor(() => expect(texts(beams).at(-1)).toBe('Soup is cold'));
});

test('after a first start that failed, everything begins as soon as anybody brings the hub up', async () => {
  await say('unread');
  vi.spyOn(console, 'error').mockImplementation(() => undefined);
  // The renewal of the token gives up after 8 s, and the end of the test would wait for that.
  vi.spyOn(AbortSignal, 'timeout').mockReturnValue(new AbortController().signal);
  const { getAccessToken, setAccessToken } = await import('../requests/session/tokens.ts');
  const token = getAccessToken();
  setAccessToken('expired', Date.now() + 60_000);
  state().start();
  await expect(hub.startHub()).rejects.toThrow();
  expect(state()).toMatchObject({ connected: false, ready: false });
  setAccessToken(token, Date.now() + 60_000);
  await hub.startHub();
  await vi.waitFor(() => expect(state()).toMatchObject({ connected: true, ready: true }));
  await vi.waitFor(() => expect(state().unread[general]).toBe(2));
});

test('what is unread is known before the connection is there', async () => {
  vi.spyOn(hub.getHub(), 'start').mockReturnValue(new Promise(() => undefined));
  state().start();
  await vi.waitFor(() => expect(state().unread).toEqual({ [general]: 1, [garden]: 1 }));
  expect(state().connected).toBe(false);
});

test('messages elsewhere are counted and told, those in the open channel are read', async () => {
  const mention = vi.spyOn(sounds, 'mention');
  const { useSettings } = await import('../settings/settings.ts');
  await (await import('../servers/serverLists.ts')).loadList(household, 'channels');
  await start();
  await state().seedUnread();
  expect(state().unread).toEqual({ [general]: 1, [garden]: 1 });
  await state().join(general);
  await open(garden);
  expect(state().unread[garden]).toBe(0);

  await say('hello');
  await vi.waitFor(() => expect(state().unread[general]).toBe(2));
  useSettings.getState().update({ mutedChannels: [general] });
  await say('not now');
  await say('@MAYA look');
  await vi.waitFor(() => expect(state().unread[general]).toBe(3));
  expect(shown).toEqual(['sam · Household: hello', 'sam mentioned you · Household: @MAYA look']);
  expect(mention).toHaveBeenCalledTimes(1);

  await say('@maya here', garden);
  await vi.waitFor(() => expect(mention).toHaveBeenCalledTimes(2));
  expect([shown.length, state().unread[garden]]).toEqual([2, 0]);
  const { api } = await import('../requests/api.ts');
  await vi.waitFor(async () => expect((await api.getUnread()).channels).toEqual({ [general]: 4 }));
});

test('of a channel that was never opened the server tells that something was said', async () => {
  await (await import('../servers/serverLists.ts')).loadList(household, 'channels');
  await start();
  await say('psst');
  await vi.waitFor(() => expect(shown).toEqual(['New message · Household: New activity in a channel']));
  expect(texts()).toEqual([]);
});

test('older counts of the server do not make a channel unread again', async () => {
  await start();
  await vi.waitFor(() => expect(state().unread).toEqual({ [general]: 1, [garden]: 1 }));
  await state().join(general);
  intercept('/api/me/unread', async send => {
    const counted = await send();
    await state().markChannelAsRead(garden);
    await say('new');
    await vi.waitFor(() => expect(state().unread[general]).toBe(2));
    return counted;
  });
  await state().seedUnread();
  expect([state().unread[garden] ?? 0, state().unread[general]]).toEqual([0, 2]);
});

test('messages that come while the server counts, or while a channel is joined, count as well', async () => {
  const counting = intercept('/api/me/unread', async send => {
    const counted = await send();
    if (counting.mock.calls.length === 1) {
      await sayMany(1, 3);
      await vi.waitFor(() => expect(state().unread[general]).toBe(3), 10_000);
    }
    return counted;
  });
  await start();
  await vi.waitFor(() => expect(state().unread[general]).toBe(4), 10_000);

  const invoke = hub.getHub().invoke.bind(hub.getHub());
  vi.spyOn(hub.getHub(), 'invoke').mockImplementationOnce(async () => {
    await say('one more');
    await invoke('JoinChannel', general);
  });
  await state().join(general);
  expect(state().unread[general]).toBe(5);
});

test('what is said below the eyes counts as unread, also while the channel is not joined yet', async () => {
  await start();
  state().setActiveChannel(general);
  const leaveEnd = state().followChat(general);
  await state().loadHistory(general);
  await vi.waitFor(() => expect(state().unread[general]).toBe(0));
  leaveEnd();
  await say('one more');
  await vi.waitFor(() => expect(state().unread[general]).toBe(1));
  await state().join(general);
  expect(state().unread[general]).toBe(1);
});

test('a channel is read once its end is in view, though nothing was counted here, and the server is told once', async () => {
  const { api } = await import('../requests/api.ts');
  const onServer = async () => (await api.getUnread()).channels[general];
  const told = intercept(`/api/channels/${general}/read`, send => send());
  await start();
  await say('one more');
  state().setActiveChannel(general);
  await state().loadHistory(general);
  expect(await onServer()).toBe(2);
  // As in a muted channel.
  chat.setState({ unread: {} });
  for (let times = 0; times < 3; times += 1) {
    const leaveEnd = state().followChat(general);
    await vi.waitFor(async () => expect(await onServer()).toBeUndefined());
    leaveEnd();
  }
  expect(told).toHaveBeenCalledTimes(1);
});

test('a channel whose history one may not load is read when one looks there, with what comes live', async () => {
  const { api } = await import('../requests/api.ts');
  const onServer = async () => (await api.getUnread()).channels[general];
  await start();
  await vi.waitFor(() => expect(state().unread[general]).toBe(1));
  let mayRead = false;
  intercept(`/api/channels/${general}/messages`, async send =>
    mayRead ? send() : new Response('{}', { status: 403 }),
  );
  await open(general);
  state().followChat(general);
  await vi.waitFor(async () => expect([state().unread[general], await onServer()]).toEqual([0, undefined]));
  await say('live');
  await vi.waitFor(() => expect(texts()).toEqual(['live']));
  await vi.waitFor(async () => expect([state().unread[general], await onServer()]).toEqual([0, undefined]));

  mayRead = true;
  state().setActiveChannel(null);
  state().setActiveChannel(general);
  await vi.waitFor(() => expect(texts().length).toBeGreaterThan(1));
});

test('what is said while a channel opens counts as unread until its end is in view', async () => {
  await start();
  await vi.waitFor(() => expect(state().unread[general]).toBe(1));
  const { getChannelConversation } = await import('./channelConversation.ts');
  const { api } = await import('../requests/api.ts');
  const conversation = getChannelConversation(general);
  let onServer: number | undefined;
  intercept(`/api/channels/${general}/messages`, async send => {
    await vi.waitFor(() => expect(state().unread[general]).toBe(3));
    onServer = (await api.getUnread()).channels[general];
    return send();
  });
  state().setActiveChannel(general);
  const opening = conversation.open();
  await say('one');
  await say('two');
  await opening;
  expect([onServer, conversation.unread()]).toEqual([3, 3]);
  conversation.follow();
  await vi.waitFor(async () => expect((await api.getUnread()).channels[general]).toBeUndefined());
  expect(state().unread[general]).toBe(0);
});

test('the first message in an empty channel is unread for a user who had looked before', async () => {
  await start();
  const { api } = await import('../requests/api.ts');
  const { id: empty } = await api.createChannel(household, 'attic', 'Text');
  const loading = intercept(`/api/channels/${empty}/messages`, async send => {
    const page = await send();
    if (loading.mock.calls.length > 1) return page;
    await say('hello', empty);
    await vi.waitFor(() => expect(state().unread[empty]).toBe(1));
    return page;
  });
  state().setActiveChannel(empty);
  state().followChat(empty);
  await state().loadHistory(empty);
  state().setActiveChannel(null);
  await happyDOM.waitUntilComplete();
  expect([texts(empty), (await api.getUnread()).channels[empty]]).toEqual([[], 1]);
});

test('while something is unread, another device may read it: the server is asked again every minute', async () => {
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
  onTestFinished(() => void vi.useRealTimers());
  await start();
  await vi.waitFor(() => expect(state().unread[garden]).toBe(1));
  const seedUnread = vi.fn(async () => undefined);
  chat.setState({ seedUnread });
  vi.advanceTimersByTime(60_000);
  expect(seedUnread).toHaveBeenCalled();
  seedUnread.mockClear();
  chat.setState({ unread: {} });
  vi.advanceTimersByTime(60_000);
  expect(seedUnread).not.toHaveBeenCalled();
});

test('what was muted or unmuted on another device is so here within a minute', async () => {
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
  onTestFinished(() => void vi.useRealTimers());
  const { api } = await import('../requests/api.ts');
  const { useSettings } = await import('../settings/settings.ts');
  await start();
  for (const muted of [[garden], []]) {
    await api.setMuted(muted);
    vi.advanceTimersByTime(60_000);
    await vi.waitFor(() => expect(useSettings.getState().mutedChannels).toEqual(muted));
  }
});

test('a jump that never arrived is forgotten as soon as another channel is on screen', () => {
  state().setJumpTarget({ channelId: general, messageId: 1 });
  state().setActiveChannel(null);
  state().setActiveChannel(general);
  expect(state().jumpTarget).toEqual({ channelId: general, messageId: 1 });
  state().setActiveChannel(garden);
  expect(state().jumpTarget).toBeNull();
});

test('marking a channel as read that was never opened reads it up to the newest message', async () => {
  await start();
  await vi.waitFor(() => expect(state().unread[general]).toBe(1));
  intercept(`/api/channels/${general}/read`, async send => {
    await say('later');
    return send();
  });
  await state().markChannelAsRead(general);
  await state().seedUnread();
  await vi.waitFor(() => expect(state().unread[general]).toBe(1));
});

test('what was unread in a channel counts no longer when the channel is gone', async () => {
  await start();
  await vi.waitFor(() => expect(state().unread).toEqual({ [general]: 1, [garden]: 1 }));
  const { api } = await import('../requests/api.ts');
  await api.deleteChannel(household, general);
  await vi.waitFor(() => expect(state().unread).toEqual({ [garden]: 1 }));
});

test('what cannot be sent reaches the person who wrote it', async () => {
  await expect(state().send(general, 'lost?')).rejects.toThrow();
  expect(texts()).toEqual([]);
});

test('what slow mode refuses fails with its reason, and only that', async () => {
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

  const outcomes = await Promise.allSettled(['one', 'two', 'three'].map(text => state().send(slow, text)));
  expect(outcomes.map(({ status }) => status)).toEqual(['fulfilled', 'rejected', 'rejected']);
  await expect(state().forward(slow, 'four', null, 'Sam')).rejects.toThrow(
    'Slowmode is on. Wait 60 more seconds.',
  );
  await expect(state().send(general, 'elsewhere')).resolves.toBeUndefined();
  expect(texts(slow)).toContain('one');
});

test('somebody shows as writing until four seconds after the last sign, or until the message is there', async () => {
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
  vi.advanceTimersByTime(100);
  expect(state().typing[general]).toEqual([]);

  await typing();
  await vi.waitFor(() => expect(state().typing[general]).toEqual([sam.id]));
  await say('Done.');
  await vi.waitFor(() => expect(texts()).toContain('Done.'));
  expect(state().typing[general]).toEqual([]);
});

test('a blocked person neither notifies nor counts nor shows as writing, in channels that are heard and others', async () => {
  await start();
  await vi.waitFor(() => expect(state().unread).toEqual({ [general]: 1, [garden]: 1 }));
  await state().join(general);
  const { block } = await import('../people/blocks.ts');
  const { api } = await import('../requests/api.ts');
  await block(sam.id);
  // That Sam has joined was unread.
  await vi.waitFor(() => expect(state().unread).toEqual({}));

  await sam.hub.invoke('Typing', general);
  await say('@maya look');
  await say('@maya look', garden);
  await vi.waitFor(() => expect(texts()).toContain('@maya look'));
  await hub.pingHub();
  expect([shown, state().unread, state().typing[general] ?? []]).toEqual([[], {}, []]);
  expect((await api.getUnread()).channels).toEqual({});
});
