// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { DirectConversation } from '#contract/chat/direct.ts';
import type { ChatHubMethods } from '#contract/chatHub.ts';
import { together } from '#core/listeners.ts';
import { failAt } from '#core/testing/hubEvents.ts';
import { closePage } from '#core/testing/page.ts';
import { type GuestPage, openGuestPage } from '#voice/testing/guestPage.ts';
import { type LocalServer, startLocalServer } from '../../localserver/server.ts';
import { signIn } from '../../localserver/testPerson.ts';

vi.setConfig({ testTimeout: 30_000 });

/** Maya's page, and Theo, who has to learn of what she does. */
let server: LocalServer;
/**
 * `page.asked` collects her requests for a microphone or camera, which wait until a test allows
 * them.
 */
let page: GuestPage;
let call: typeof import('#voice/stores/call.ts')['useCall'];
let convo: DirectConversation;
let stop: () => void;
/** The hub methods at which the server fails. */
const failing = new Set<keyof ChatHubMethods>();

beforeEach(async () => {
  server = await startLocalServer();
  page = await openGuestPage(server);
  const { getHub } = await import('#core/hub/chatHub.ts');
  const { api } = await import('#core/requests/api.ts');
  ({ useCall: call } = await import('#voice/stores/call.ts'));
  // `failing` is consulted at each call, so a test can let the server fail and recover at any
  // moment.
  failAt(getHub(), method => failing.has(method));
  // Both sides use this conversation: her page starts calls in it, and Theo's hub calls pass its
  // id.
  convo = await api.openDm(page.theo.id);
  // Voice and calls are both running before a test begins, and the single `stop` ends both.
  stop = together([page.voice.getState().start(), call.getState().start()]);
});
afterEach(async () => {
  failing.clear();
  stop();
  await closePage(server);
});

/**
 * Allows much more than Vitest's default of one second, since some checks wait for a connection to
 * be set up.
 */
const until = (look: () => void) => vi.waitFor(look, { timeout: 15_000 });
const seconds = (count: number) => new Promise(resolve => setTimeout(resolve, 1_000 * count));

/** Her next microphone or camera. */
async function allow(number = 0) {
  // The number counts from zero over the whole test, and the list must have exactly that length:
  // `allow(1)` waits for two requests and grants the second.
  await until(() => expect(page.asked).toHaveLength(number + 1));
  page.asked[number]?.allow();
}

async function sitDown(number = 0) {
  // The join is awaited only after the microphone is allowed. Awaiting it first could block
  // forever, as nobody would grant the request.
  const joining = page.voice.getState().join({ channelId: page.fire, serverId: page.porch });
  await allow(number);
  await joining;
}

async function callTheo() {
  // Listens before the call starts, so that the event can't slip by unnoticed.
  const rings = page.theo.next('IncomingCall');
  void call.getState().startCall(convo.id, convo.user, false);
  await allow();
  await rings;
}

async function beCalled() {
  await page.theo.hub.invoke('StartCall', convo.id, false);
  await until(() => expect(call.getState().status).toBe('incoming'));
}

/** What she does, and how Theo learns of it. */
const acts: Partial<Record<keyof ChatHubMethods, () => Promise<{ readonly heard: Promise<unknown> }>>> = {
  async LeaveVoice() {
    await sitDown();
    await page.theo.hub.invoke('JoinVoice', page.fire);
    const heard = page.theo.next('VoicePeerLeft');
    void page.voice.getState().leave();
    // The promise is wrapped in an object because an async function that returned it directly
    // would wait for it. The test would then wait for Theo while the server is still failing, and
    // would never get to end the failure.
    return { heard };
  },
  async VideoKinds() {
    await sitDown();
    await page.theo.hub.invoke('JoinVoice', page.fire);
    // Skips events in which the camera is still off.
    const heard = page.theo.next('VideoKindsChanged', ({ cameraStreamId }) => cameraStreamId !== null);
    void page.voice.getState().toggleCamera();
    // The microphone was request 0, so the camera is request 1.
    await allow(1);
    return { heard };
  },
  async ScreenShare() {
    await sitDown();
    // Theo doesn't join the channel here, and waits for a change that lists Maya among those who
    // share their screen.
    const heard = page.theo.next('ScreenShareChanged', ({ userIds }) => userIds.includes(page.maya));
    void page.voice.getState().toggleScreen();
    await allow(1);
    return { heard };
  },
  async CancelCall() {
    await callTheo();
    const heard = page.theo.next('CallEnded');
    void call.getState().cancelOutgoing();
    return { heard };
  },
  async LeaveCall() {
    await callTheo();
    await page.theo.hub.invoke('AcceptCall', convo.id);
    await page.theo.hub.invoke('JoinCall', convo.id);
    // Waits for the finished connection, so that `endCall` leaves an established call and doesn't
    // cancel one that is still being set up.
    await until(() => expect(call.getState()).toMatchObject({ status: 'active', connecting: false }));
    const heard = page.theo.next('CallPeerLeft');
    void call.getState().endCall();
    return { heard };
  },
  async DeclineCall() {
    await beCalled();
    const heard = page.theo.next('CallDeclined');
    void call.getState().declineIncoming();
    return { heard };
  },
};

// Each key is both the name of the test case and the hub method that fails in it.
test.each(Object.entries(acts))(
  'a server that fails at %s for a moment learns of it all the same',
  async (method, act) => {
    failing.add(method as keyof ChatHubMethods);
    // Otherwise the server could learn of the cancelled call through `LeaveCall`, and the case
    // would pass without `CancelCall` being repeated.
    if (method === 'CancelCall') failing.add('LeaveCall');
    const { heard } = await act();
    // The failure outlasts her first attempt by half a second. Theo can hear of it only if the
    // client tries again after the set is cleared.
    await seconds(0.5);
    failing.clear();
    await heard;
  },
);

test('somebody who is back in a channel by then is not taken out of it', async () => {
  await sitDown();
  failing.add('LeaveVoice');
  void page.voice.getState().leave();
  // She returns while her leaving is still unconfirmed. This is her second microphone request,
  // hence the 1.
  await sitDown(1);
  failing.clear();
  // Gives an outdated `LeaveVoice` time to be repeated, which would take her out of the channel
  // again.
  await seconds(2);
  const here = page.theo.next('VoiceParticipants');
  await page.theo.hub.invoke('JoinVoice', page.fire);
  // Theo receives the participants on joining. The list must hold exactly one entry, and that is
  // Maya.
  expect((await here).participants).toMatchObject([{ userId: page.maya }]);
});

test('a channel to which somebody was about to go back is left all the same', async () => {
  await sitDown();
  failing.add('LeaveVoice');
  void page.voice.getState().leave();
  // Nobody allows this second microphone, so her return stays unfinished until she leaves again.
  void page.voice.getState().join({ channelId: page.fire, serverId: page.porch });
  await until(() => expect(page.asked).toHaveLength(2));
  await seconds(1.5);
  void page.voice.getState().leave();
  // An empty list shows that the server has taken her out. The listener is set before the failure
  // ends, because the repeated call may succeed right afterwards.
  const gone = page.theo.next('VoicePresenceChanged', ({ userIds }) => userIds.length === 0);
  failing.clear();
  await gone;
});

test.each([
  { ended: 'cancelled', begin: callTheo, end: () => call.getState().cancelOutgoing() },
  { ended: 'declined', begin: beCalled, end: () => call.getState().declineIncoming() },
])('a call that was $ended ends no call that the own phone has begun meanwhile', async ({ begin, end }) => {
  // A second session of the same user, which can hold a call of its own in the same conversation.
  const phone = await signIn(server, 'maya', 'porch-light');
  await begin();
  // All three ways to end a call fail, so that whichever one the page uses remains unconfirmed.
  for (const method of ['CancelCall', 'LeaveCall', 'DeclineCall'] as const) failing.add(method);
  void end();
  const over = phone.next('CallEnded');
  // Theo ends the first call on the server. The phone waits for that, so that its own call is a
  // new one.
  await page.theo.hub.invoke('CancelCall', convo.id);
  await over;
  const rings = page.theo.next('IncomingCall');
  await phone.hub.invoke('StartCall', convo.id, false);
  await rings;
  const ended = vi.fn();
  // Added only after the new call rings, so that the end of the first one isn't counted.
  page.theo.hub.on('CallEnded', ended);
  failing.clear();
  // Leaves time for late repetitions from the page, none of which may end the phone's call.
  await seconds(2.5);
  expect(ended).not.toHaveBeenCalled();
});
