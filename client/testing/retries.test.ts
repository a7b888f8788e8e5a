// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { ChatHubMethods } from '#contract/chatHub.ts';
import { failCalls } from '#core/testing/hubEvents.ts';
import { changeTimeouts, closePage, intercept } from '#core/testing/page.ts';
import { type GuestPage, openGuestPage } from '#voice/testing/guestPage.ts';
import { type LocalServer, startLocalServer } from '../../localserver/server.ts';

// Each test starts a server and waits for repeated attempts, which can take longer than Vitest's
// default of five seconds.
vi.setConfig({ testTimeout: 30_000 });

/** `page` is Maya's. `page.theo` is another person, who must be notified of what she does. */
let server: LocalServer;
let page: GuestPage;
/**
 * Only the type is imported here. The store itself is loaded in `beforeEach`, once the page is
 * open.
 */
let chat: typeof import('#core/messages/chat.ts')['useChat'];
let stop: () => void;
/** Hub methods that never return. */
const silent = new Set<keyof ChatHubMethods>();

beforeEach(async () => {
  server = await startLocalServer();
  page = await openGuestPage(server);
  // The hub's calls are intercepted before the chat starts, so that its very first calls pass
  // through the check as well. `silent` is looked up at every call, which lets a test silence a
  // method and release it again while it runs. The promise that never settles imitates a missing
  // answer, which differs from an error that could be handled at once.
  const { getHub } = await import('#core/hub/chatHub.ts');
  ({ useChat: chat } = await import('#core/messages/chat.ts'));
  failCalls(
    getHub(),
    method => silent.has(method),
    () => new Promise(() => undefined),
  );
  stop = chat.getState().start();
});
afterEach(async () => {
  silent.clear();
  stop();
  await closePage(server);
});

/**
 * Repeats the check until it stops throwing, by default for up to one second.
 */
const until = (check: () => void) => vi.waitFor(check);
const seconds = (count: number) => new Promise(resolve => setTimeout(resolve, 1_000 * count));

/**
 * Theo creates the channel over HTTP, so Maya's page has neither joined it nor loaded its history
 * yet.
 */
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
  // An empty array means that the history has loaded and has no messages. Until then the entry is
  // undefined, which doesn't pass.
  await until(() => expect(chat.getState().messages[id]).toEqual([]));
  return id;
}
const sendAsTheo = (id: string, text: string) => page.theo.hub.invoke('SendMessage', id, text, null, null);
/**
 * Compares the complete list in order, so an extra or repeated message fails too.
 */
const waitForTexts = (id: string, ...texts: readonly string[]) =>
  until(() => expect(chat.getState().messages[id]?.map(({ content }) => content)).toEqual(texts));

test('loads a channel after a reconnect even if the server does not confirm joining it, and joins it when it is next opened', async () => {
  const id = await openChannel();
  const { hardReconnect, waitForConnection } = await import('#core/hub/chatHub.ts');
  const { JOIN_TIMEOUT_MS } = await import('#core/messages/joinedChannels.ts');
  // Shortens only the wait for a confirmed join, to 300 ms. All other delays stay as they are.
  changeTimeouts(ms => (ms === JOIN_TIMEOUT_MS ? 300 : ms));
  silent.add('JoinChannel');
  const up = waitForConnection();
  void hardReconnect();
  await up;
  // At this point `JoinChannel` is still unanswered, so the text has to reach the page without a
  // confirmed join.
  await sendAsTheo(id, 'Soup is ready');
  await waitForTexts(id, 'Soup is ready');
  silent.clear();
  const { getChannelConversation } = await import('#core/messages/channelConversation.ts');
  void getChannelConversation(id).open();
  // Sends another message at each attempt, because one sent before the join takes effect may never
  // be delivered live. The number of copies therefore varies, and only the last message is
  // compared.
  await until(async () => {
    await sendAsTheo(id, 'Who wants some?');
    expect(chat.getState().messages[id]?.at(-1)?.content).toBe('Who wants some?');
  });
});

test("requests the unread counts less and less often while the server can't save what was read", async () => {
  const id = await openChannel();
  const fail = async () => new Response('{}', { status: 500 });
  const readRequests = intercept(`/api/channels/${id}/read`, fail);
  // Lets the requests through unchanged and merely counts them.
  const countRequests = intercept('/api/me/unread', send => send());
  // Divides delays of up to 20 seconds by 20 and leaves longer ones alone: 1,000 ms becomes 50 and
  // 20,000 becomes 1,000, while 30,000 stays.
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
  // Forgets the requests made during the twenty wake-ups. Only those that follow count towards the
  // limit, which would be exceeded if each wake-up had left its own series of retries running.
  historyRequests.mockClear();
  await seconds(20);
  expect(historyRequests.mock.calls.length).toBeLessThan(12);
});

test("while the history can't be loaded, checks less and less often whether a message has arrived", async () => {
  const { getChannelConversation } = await import('#core/messages/channelConversation.ts');
  const { sendDraft } = await import('#chat/drafts/sendDraft.ts');
  const { writeDraft } = await import('#chat/drafts/field.ts');
  // `openChannel` would wait for a loaded history, but here the history must fail from the very
  // first request.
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
