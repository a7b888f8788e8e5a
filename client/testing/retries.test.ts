// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { DirectConversation } from '#contract/chat/direct.ts';
import type { ChatHubMethods } from '#contract/chatHub.ts';
import { combineStops } from '#core/listeners.ts';
import { failCalls } from '#core/testing/hubEvents.ts';
import { changeTimeouts, closePage, intercept } from '#core/testing/page.ts';
import { type GuestPage, openGuestPage } from '#voice/testing/guestPage.ts';
import { type LocalServer, startLocalServer } from '../../localserver/server.ts';
import { signIn } from '../../localserver/testPerson.ts';

vi.setConfig({ testTimeout: 30_000 });

/** `page` is Maya's. `page.theo` is another person, who must be notified of what she does. */
let server: LocalServer;
let page: GuestPage;
let call: typeof import('#voice/stores/call.ts')['useCall'];
let chat: typeof import('#core/messages/chat.ts')['useChat'];
let convo: DirectConversation;
let stop: () => void;
/** Hub methods that fail on the server, and those that never return. */
const failing = new Set<keyof ChatHubMethods>();
const silent = new Set<keyof ChatHubMethods>();

beforeEach(async () => {
  server = await startLocalServer();
  page = await openGuestPage(server);
  const { getHub } = await import('#core/hub/chatHub.ts');
  const { api } = await import('#core/requests/api.ts');
  ({ useCall: call } = await import('#voice/stores/call.ts'));
  ({ useChat: chat } = await import('#core/messages/chat.ts'));
  failCalls(getHub(), method => failing.has(method));
  failCalls(
    getHub(),
    method => silent.has(method),
    () => new Promise(() => undefined),
  );
  convo = await api.openDm(page.theo.id);
  stop = combineStops([page.voice.getState().start(), call.getState().start(), chat.getState().start()]);
});
afterEach(async () => {
  failing.clear();
  silent.clear();
  stop();
  await closePage(server);
});

const until = (check: () => void) => vi.waitFor(check);
const seconds = (count: number) => new Promise(resolve => setTimeout(resolve, 1_000 * count));

/** Allows one of the page's requests for the microphone or camera. `number` counts them from 0. */
async function allow(number = 0) {
  await until(() => expect(page.asked).toHaveLength(number + 1));
  page.asked[number]?.allow();
}

async function joinVoice(number = 0) {
  const joining = page.voice.getState().join({ channelId: page.fire, serverId: page.porch });
  await allow(number);
  await joining;
}

async function callTheo() {
  const rings = page.theo.next('IncomingCall');
  void call.getState().startCall(convo.id, convo.user, false);
  await allow();
  await rings;
}

async function createChannel(): Promise<string> {
  const newChannel = { name: 'talk', type: 'Text', categoryId: null };
  return (await page.theo.request('POST', `/api/servers/${page.porch}/channels`, newChannel)).body.id;
}
/** Opens a new text channel on Maya's page, scrolled to its end. */
async function openChannel() {
  const id = await createChannel();
  void chat.getState().join(id);
  chat.getState().setActiveChannel(id);
  chat.getState().markEndVisible(id);
  await until(() => expect(chat.getState().messages[id]).toEqual([]));
  return id;
}
const sendAsTheo = (id: string, text: string) => page.theo.hub.invoke('SendMessage', id, text, null, null);
const waitForTexts = (id: string, ...texts: readonly string[]) =>
  until(() => expect(chat.getState().messages[id]?.map(({ content }) => content)).toEqual(texts));

/** Maya's actions, by the hub method that they call. `result` resolves when the action has taken effect. */
const ACTIONS: Partial<Record<keyof ChatHubMethods, () => Promise<{ readonly result: Promise<unknown> }>>> = {
  async LeaveVoice() {
    await joinVoice();
    await page.theo.hub.invoke('JoinVoice', page.fire);
    const result = page.theo.next('VoicePeerLeft');
    void page.voice.getState().leave();
    return { result };
  },
  async VideoKinds() {
    await joinVoice();
    await page.theo.hub.invoke('JoinVoice', page.fire);
    const result = page.theo.next('VideoKindsChanged', ({ cameraStreamId }) => cameraStreamId !== null);
    void page.voice.getState().toggleCamera();
    await allow(1);
    return { result };
  },
  async ScreenShare() {
    await joinVoice();
    const result = page.theo.next('ScreenShareChanged', ({ userIds }) => userIds.includes(page.maya));
    void page.voice.getState().toggleScreen();
    await allow(1);
    return { result };
  },
  async CancelCall() {
    await callTheo();
    const result = page.theo.next('CallEnded');
    void call.getState().cancelOutgoing();
    return { result };
  },
  async LeaveCall() {
    await callTheo();
    await page.theo.hub.invoke('AcceptCall', convo.id);
    await page.theo.hub.invoke('JoinCall', convo.id);
    await until(() => expect(call.getState()).toMatchObject({ status: 'active', connecting: false }));
    const result = page.theo.next('CallPeerLeft');
    void call.getState().endCall();
    return { result };
  },
  async SetAway() {
    const { startAwayTracker } = await import('#core/people/awayTracker.ts');
    window.dispatchEvent(new Event('focus'));
    stop = combineStops([stop, startAwayTracker()]);
    const result = page.theo.next('AwayChanged', people => people.includes(page.maya));
    window.dispatchEvent(new Event('blur'));
    return { result };
  },
  async JoinChannel() {
    const id = await openChannel();
    await sendAsTheo(id, 'Soup is ready');
    return { result: waitForTexts(id, 'Soup is ready') };
  },
  async RequestMusicState() {
    const { useMusic } = await import('#core/music/music.ts');
    stop = combineStops([stop, useMusic.getState().start()]);
    // The page still shows music that stopped while it was offline.
    const over = { channelId: page.fire, active: true, current: null, queue: [], paused: false };
    useMusic.setState({ byChannel: { [page.fire]: over } });
    await joinVoice();
    return { result: until(() => expect(useMusic.getState().byChannel).toEqual({})) };
  },
  async GetActivitySharing() {
    const { startActivitySharing, useActivitySharing } = await import(
      '#core/people/activity/activitySharing.ts'
    );
    stop = combineStops([stop, startActivitySharing()]);
    return { result: until(() => expect(useActivitySharing.getState().ready).toBe(true)) };
  },
};

test.each(Object.entries(ACTIONS))('retries %s when the server fails for a moment', async (method, act) => {
  failing.add(method as keyof ChatHubMethods);
  if (method === 'CancelCall') failing.add('LeaveCall');
  const { result } = await act();
  await seconds(0.5);
  failing.clear();
  await result;
});

test('does not remove someone from a voice channel they have joined again', async () => {
  await joinVoice();
  failing.add('LeaveVoice');
  void page.voice.getState().leave();
  await joinVoice(1);
  failing.clear();
  await seconds(2);
  const here = page.theo.next('VoiceParticipants');
  await page.theo.hub.invoke('JoinVoice', page.fire);
  expect((await here).participants).toMatchObject([{ userId: page.maya }]);
});

test('leaves a voice channel even if the user was about to join it again', async () => {
  await joinVoice();
  failing.add('LeaveVoice');
  void page.voice.getState().leave();
  void page.voice.getState().join({ channelId: page.fire, serverId: page.porch });
  await until(() => expect(page.asked).toHaveLength(2));
  await seconds(1.5);
  void page.voice.getState().leave();
  const gone = page.theo.next('VoicePresenceChanged', ({ userIds }) => userIds.length === 0);
  failing.clear();
  await gone;
});

test("a late request to cancel a call does not end a new call from the user's phone", async () => {
  const phone = await signIn(server, 'maya', 'porch-light');
  await callTheo();
  for (const method of ['CancelCall', 'LeaveCall'] as const) failing.add(method);
  void call.getState().cancelOutgoing();
  const over = phone.next('CallEnded');
  await page.theo.hub.invoke('CancelCall', convo.id);
  await over;
  const rings = page.theo.next('IncomingCall');
  await phone.hub.invoke('StartCall', convo.id, false);
  await rings;
  const ended = vi.fn();
  page.theo.hub.on('CallEnded', ended);
  failing.clear();
  await seconds(2.5);
  expect(ended).not.toHaveBeenCalled();
});

test('loads a channel after a reconnect even if the server does not confirm joining it', async () => {
  const id = await openChannel();
  const { hardReconnect, waitForConnection } = await import('#core/hub/chatHub.ts');
  const { JOIN_TIMEOUT_MS } = await import('#core/messages/joinedChannels.ts');
  changeTimeouts(ms => (ms === JOIN_TIMEOUT_MS ? 300 : ms));
  silent.add('JoinChannel');
  const up = waitForConnection();
  void hardReconnect();
  await up;
  await sendAsTheo(id, 'Soup is ready');
  await waitForTexts(id, 'Soup is ready');
  silent.clear();
  await until(async () => {
    await sendAsTheo(id, 'Who wants some?');
    expect(chat.getState().messages[id]?.at(-1)?.content).toBe('Who wants some?');
  });
});

test.each(['channel', 'direct'] as const)(
  'posts a message only once if the server responds too late, and does not delay the next ones (%s)',
  async kind => {
    const { getHub } = await import('#core/hub/chatHub.ts');
    const { getChannelConversation } = await import('#core/messages/channelConversation.ts');
    const { getDirectConversation } = await import('#core/messages/directConversation.ts');
    const { useSocial } = await import('#core/messages/social.ts');
    const { sendDraft } = await import('#chat/drafts/sendDraft.ts');
    const { writeDraft } = await import('#chat/drafts/field.ts');
    stop = combineStops([stop, useSocial.getState().start()]);
    const id = kind === 'channel' ? await openChannel() : convo.id;
    const conversation = kind === 'channel' ? getChannelConversation(id) : getDirectConversation(id);
    await conversation.open();
    const sendNow = (text: string) => {
      writeDraft(id, text);
      void sendDraft(conversation);
    };
    const getTexts = () => conversation.state().messages.map(({ content }) => content);
    const method = kind === 'channel' ? 'SendMessage' : 'SendDirectMessage';
    const { REPLACE_AFTER_MS } = await import('#core/hub/supervision.ts');
    changeTimeouts(ms => (ms === REPLACE_AFTER_MS ? 300 : ms));
    silent.add(method);
    const { connectionId } = getHub();
    sendNow('Soup is ready');
    // If the connection isn't replaced, the server may still post the message late.
    await until(() => expect(getHub().connectionId).not.toBe(connectionId));
    silent.clear();
    await until(() => expect(getTexts()).toEqual(['Soup is ready']));
    sendNow('Who wants some?');
    await until(() => expect(getTexts()).toEqual(['Soup is ready', 'Who wants some?']));
  },
);

test("shows a new name from the user's other device, even if the first request for it fails", async () => {
  const { followUser } = await import('#core/session/followUser.ts');
  const { useAuth } = await import('#core/session/auth.ts');
  const { MISSING_AGAIN_MS } = await import('#core/loading/sharedData.ts');
  changeTimeouts(ms => (ms === MISSING_AGAIN_MS ? 300 : ms));
  stop = combineStops([stop, followUser()]);
  // The first request is the phone's change. Fail the second one, which loads the new name.
  const sent = intercept('/api/me', send =>
    sent.mock.calls.length === 2 ? Promise.reject(new TypeError('Failed to fetch')) : send(),
  );
  const phone = await signIn(server, 'maya', 'porch-light');
  await phone.request('PATCH', '/api/me', { displayName: 'Maya on the porch' });
  await until(() => expect(useAuth.getState().user?.displayName).toBe('Maya on the porch'));
  expect(sent.mock.calls.length).toBeGreaterThan(2);
});

test("requests the unread counts less and less often while the server can't save what was read", async () => {
  const id = await openChannel();
  const fail = async () => new Response('{}', { status: 500 });
  const readRequests = intercept(`/api/channels/${id}/read`, fail);
  const countRequests = intercept('/api/me/unread', send => send());
  changeTimeouts(ms => (ms > 20_000 ? ms : ms / 20));
  await sendAsTheo(id, 'Soup is ready');
  await until(() => expect(readRequests).toHaveBeenCalled());
  void chat.getState().seedUnread();
  await seconds(20);
  expect(countRequests.mock.calls.length).toBeLessThan(8);
});

test('does not retry loading the history more often because the device has woken up many times', async () => {
  const id = await openChannel();
  await sendAsTheo(id, 'Soup is ready');
  await waitForTexts(id, 'Soup is ready');
  const historyRequests = intercept(
    `/api/channels/${id}/messages`,
    async () => new Response('{}', { status: 500 }),
  );
  const { emitMissed } = await import('#core/hub/missed.ts');
  changeTimeouts(ms => (ms > 20_000 ? ms : ms / 20));
  for (let times = 0; times < 20; times += 1) {
    emitMissed('sleep');
    await seconds(1);
  }
  historyRequests.mockClear();
  await seconds(20);
  expect(historyRequests.mock.calls.length).toBeLessThan(12);
});

test("while the history can't be loaded, checks less and less often whether a message has arrived", async () => {
  const { getChannelConversation } = await import('#core/messages/channelConversation.ts');
  const { sendDraft } = await import('#chat/drafts/sendDraft.ts');
  const { writeDraft } = await import('#chat/drafts/field.ts');
  const id = await createChannel();
  const historyRequests = intercept(
    `/api/channels/${id}/messages`,
    async () => new Response('{}', { status: 500 }),
  );
  changeTimeouts(ms => (ms > 20_000 ? ms : ms / 20));
  writeDraft(id, 'Soup is ready');
  void sendDraft(getChannelConversation(id));
  await seconds(20);
  expect(historyRequests.mock.calls.length).toBeLessThan(12);
});
