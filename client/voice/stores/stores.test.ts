// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import type { DirectConversation } from '#contract/chat/direct.ts';
import { delayEvents, failCalls } from '#core/testing/hubEvents.ts';
import { addOtherPerson, closePage, openPageOf } from '#core/testing/page.ts';
import { renderHook } from '#core/testing/renderHook.ts';
import type { LocalServer } from '../../../localserver/server.ts';
import { type Person, signIn } from '../../../localserver/testPerson.ts';
import { fakeMicrophone } from '../testing/microphones.ts';

/** Maya's page and Theo. The test decides when the browser opens her microphone. */
let server: LocalServer;
let theo: Person;
let convo: DirectConversation;
let hub: typeof import('#core/hub/chatHub.ts');
let calls: typeof import('./call.ts')['useCall'];
let voice: typeof import('./voice.ts')['useVoice'];
/** Requests for a microphone, in order. */
let asked: ReturnType<typeof fakeMicrophone>;

beforeEach(async () => {
  server = await openPageOf('maya');
  asked = fakeMicrophone();
  const { api } = await import('#core/requests/api.ts');
  hub = await import('#core/hub/chatHub.ts');
  ({ useCall: calls } = await import('./call.ts'));
  ({ useVoice: voice } = await import('./voice.ts'));
  theo = await addOtherPerson(server, 'theo');
  convo = await api.openDm(theo.id);
  // The stores start only when the hub is connected.
  await hub.startHub();
  calls.getState().start();
  voice.getState().start();
});
afterEach(async () => {
  await calls.getState().endCall();
  await closePage(server);
});

const call = () => calls.getState();
const status = () => call().status;
/**
 * Waits for the request with this index in `asked`, counted over the whole test and including
 * cameras. The request stays open until the test calls `allow` or `refuse`, which is how the tests
 * place other events before the answer.
 */
const microphone = async (number = 0) => {
  await vi.waitFor(() => expect(asked[number]).toBeDefined());
  const { track, allow, refuse } = asked[number] as (typeof asked)[0];
  return { track, allow, refuse };
};
const callTheo = () => call().startCall(convo.id, convo.user, false);
const untilStatus = (expected: string) => vi.waitFor(() => expect(status()).toBe(expected));

test('asks for one microphone when a call is started twice, and closes it if another call comes in first', async () => {
  const calling = callTheo();
  // The first start is still waiting for the microphone, so this one must neither ask again nor
  // start a second call.
  void callTheo();
  const { track, allow } = await microphone();
  await theo.hub.invoke('StartCall', convo.id, true);
  await untilStatus('incoming');
  // The permission comes when the incoming call has already taken the place of the outgoing one.
  // The track that opens now belongs to no call and has to be stopped.
  allow();
  await calling;
  expect([asked.length, track.readyState, status()]).toEqual([1, 'ended', 'incoming']);
});

test('does not join a call that ends while the browser is still asking for the microphone', async () => {
  await theo.hub.invoke('StartCall', convo.id, false);
  await untilStatus('incoming');
  const accepting = call().acceptIncoming();
  const { track, allow } = await microphone();
  await theo.hub.invoke('CancelCall', convo.id);
  await untilStatus('idle');
  // Allowed only after the page has seen the end of the call, so the opened microphone comes too
  // late to be used.
  allow();
  await accepting;
  expect([track.readyState, status()]).toEqual(['ended', 'idle']);
});

test('rings immediately for the next call after a declined one', async () => {
  // Some servers send the end of a call only to the caller.
  (hub.getHub() as unknown as { off(event: string): void }).off('CallEnded');
  await theo.hub.invoke('StartCall', convo.id, false);
  await untilStatus('incoming');
  await call().declineIncoming();
  await theo.hub.invoke('StartCall', convo.id, false);
  // Without `CallEnded`, the page can return to idle only through declining itself. If it stayed
  // in the old call, the second one would not ring.
  await untilStatus('incoming');
});

test('declines the call and says why when the microphone is refused', async () => {
  await theo.hub.invoke('StartCall', convo.id, false);
  await untilStatus('incoming');
  // Listened for before the refusal, so that the event can't be missed.
  const declined = theo.next('CallDeclined');
  const accepting = call().acceptIncoming();
  (await microphone()).refuse();
  await Promise.all([accepting, declined]);
  expect(status()).toBe('idle');
  expect(call().endNotice).toMatch(/^Quorvel cannot use your microphone/);
});

test('a user who mutes while joining joins muted, and others see it', async () => {
  await theo.hub.invoke('StartCall', convo.id, false);
  await untilStatus('incoming');
  const accepting = call().acceptIncoming();
  const { track, allow } = await microphone();
  // There is no track to mute yet. The choice has to be kept and applied when the browser hands
  // over the track, which then is live but disabled.
  call().toggleMute();
  allow();
  await accepting;
  expect([track.enabled, track.readyState]).toEqual([false, 'live']);
  // Theo joins only now, after the mute, so this event shows what newcomers are told and not a
  // later change.
  const nextEvent = theo.next('CallStateChanged');
  await theo.hub.invoke('JoinCall', convo.id);
  expect(await nextEvent).toMatchObject({ muted: true });

  const left = theo.next('CallPeerLeft');
  await call().endCall();
  // Hanging up must reach Theo as leaving and not as a lost connection. The mute ends with the
  // call, so the next one starts unmuted.
  expect([(await left).dropped, track.readyState, call().muted]).toEqual([false, 'ended', false]);
});

test('after declining someone else’s call, the user can still rejoin a friend who is waiting in a call', async () => {
  const { api } = await import('#core/requests/api.ts');
  const sam = await addOtherPerson(server, 'sam');
  const withSam = (await api.openDm(sam.id)).id;
  await theo.hub.invoke('StartCall', convo.id, false);
  await untilStatus('incoming');
  const accepting = call().acceptIncoming();
  (await microphone()).allow();
  await accepting;
  // Theo stays in the call after the user hangs up. That is what makes it possible to rejoin.
  await theo.hub.invoke('JoinCall', convo.id);
  await call().endCall();
  const wayBack = { conversationId: convo.id, left: true };
  expect(call().elsewhere).toMatchObject(wayBack);

  await sam.hub.invoke('StartCall', withSam, false);
  await untilStatus('incoming');
  await call().declineIncoming();
  await vi.waitFor(() => expect(call().elsewhere).toMatchObject(wayBack));
});

test('a camera turned off while a video call connects stays off', async () => {
  await theo.hub.invoke('StartCall', convo.id, true);
  await untilStatus('incoming');
  // Turns the camera off as soon as the store shows it on while connecting, which is before the
  // call is active.
  const stop = calls.subscribe(({ connecting, cameraOn, toggleCamera }) => {
    if (connecting && cameraOn) void toggleCamera();
  });
  const { mediaDevices } = navigator;
  const ask = mediaDevices.getUserMedia;
  // Allows each request at once, because accepting a video call asks twice: `asked[0]` is the
  // microphone and `asked[1]` the camera. The camera does open, so its track must have been
  // stopped for the test to pass.
  mediaDevices.getUserMedia = options => {
    const opened = ask(options);
    asked.at(-1)?.allow();
    return opened;
  };
  await call().acceptIncoming();
  stop();
  expect([status(), call().cameraOn, asked[1]?.track.readyState]).toEqual(['active', false, 'ended']);
});

test('the camera stays on if the server refuses it until the user has joined the call', async () => {
  await theo.hub.invoke('StartCall', convo.id, true);
  await untilStatus('incoming');
  const connection = hub.getHub();
  // Taken before the spy replaces it, so that the mock can pass calls on to the real connection.
  const { invoke } = connection;
  const refuse = vi.fn(() => Promise.reject(new Error('You are not in this call.')));
  let hasJoined = false;
  vi.spyOn(connection, 'invoke').mockImplementation(async (...sent) => {
    if (sent[0] === 'CallVideoKinds' && !hasJoined) return refuse();
    if (sent[0] === 'JoinCall') {
      // Holds the join back until the server has refused the camera at least once. Without this,
      // the join might win, and the refusal would never be tested.
      await vi.waitFor(() => expect(refuse).toHaveBeenCalled());
      hasJoined = true;
    }
    return invoke.apply(connection, sent);
  });
  const accepting = call().acceptIncoming();
  (await microphone()).allow();
  (await microphone(1)).allow();
  await accepting;
  expect(call()).toMatchObject({ status: 'active', cameraOn: true, endNotice: null });
  vi.restoreAllMocks();
});

test('pressing the camera key again while the camera opens cancels it, but a double click on its button does not', async () => {
  const { useTalkKeys } = await import('../controls/useTalkKeys.ts');
  const keys = renderHook(() => useTalkKeys('direct'));
  onTestFinished(keys.unmount);
  const pressKey = () => window.dispatchEvent(new KeyboardEvent('keydown', { key: 'v', cancelable: true }));
  await theo.hub.invoke('StartCall', convo.id, false);
  await untilStatus('incoming');
  const accepting = call().acceptIncoming();
  (await microphone()).allow();
  await accepting;
  pressKey();
  const first = await microphone(1);
  // The request for the camera is still open, so this press means off. The permission that follows
  // must not turn the camera on.
  pressKey();
  first.allow();
  await vi.waitFor(() => expect(first.track.readyState).toBe('ended'));

  // Both clicks come before the camera is open. The argument tells them from key presses: the
  // second click is ignored instead of cancelling the first. So there are three requests in all:
  // the microphone, the camera by key and the camera by button.
  const clicks = [call().toggleCamera('button'), call().toggleCamera('button')];
  const second = await microphone(2);
  second.allow();
  await Promise.all(clicks);
  expect([call().cameraOn, second.track.readyState, asked.length]).toEqual([true, 'live', 3]);
});

test('a user who mutes before joining a voice channel joins it muted, but the next one unmuted', async () => {
  const join = async (channelId: string, answer: 'allow' | 'refuse') => {
    // Taken before joining, so that it is the index of the request this join will make.
    const number = asked.length;
    const joining = voice.getState().join({ channelId });
    const microphoneRequest = await microphone(number);
    // Joining again while the browser is asking doesn't interrupt the first join.
    await voice.getState().join({ channelId });
    microphoneRequest[answer]();
    await joining;
    // The store's mute and the track have to agree: a muted user has a disabled track.
    return [voice.getState().muted, asked[number]?.track.enabled];
  };
  const { api } = await import('#core/requests/api.ts');
  const server = await api.createServer('Porch', '#ff8552');
  const fire = (await api.createChannel(server.id, 'Fire', 'Voice')).id;
  const sofa = (await api.createChannel(server.id, 'Sofa', 'Voice')).id;
  voice.getState().toggleMute();
  // A refused microphone must not use up the mute that was chosen before. The next attempt still
  // joins muted.
  await expect(join(fire, 'refuse')).rejects.toThrow('microphone');
  expect(await join(fire, 'allow')).toEqual([true, false]);
  // Moves straight from one channel to the other. The mute belonged to the first, so the track is
  // enabled here.
  expect(await join(sofa, 'allow')).toEqual([false, true]);
  voice.getState().toggleDeafen();
  await voice.getState().leave();
  expect(voice.getState()).toMatchObject({ muted: false, deafened: false });
});

test('a new call rings even if both people have lost their connection to the last one', async () => {
  const [phone, laptop] = [
    await signIn(server, 'maya', 'porch-light'),
    await signIn(server, 'theo', 'porch-light'),
  ];
  await phone.hub.invoke('StartCall', convo.id, false);
  await laptop.hub.invoke('AcceptCall', convo.id);
  await laptop.hub.invoke('JoinCall', convo.id);
  await phone.hub.invoke('JoinCall', convo.id);
  // Both devices disconnect without leaving the call.
  await Promise.all([phone.hub.stop(), laptop.hub.stop()]);
  // Until the server notices that they have disconnected, the page would take over their call.
  await vi.waitFor(async () => {
    await call().refreshElsewhere();
    expect(call().elsewhere).toBeNull();
  });
  const rung = theo.next('IncomingCall');
  const calling = callTheo();
  (await microphone()).allow();
  await Promise.all([calling, rung]);
  expect(status()).toBe('outgoing');
  await call().cancelOutgoing();
});

// The table is built when the file loads, before `theo` and `convo` are set. So the entries are
// functions that read them only when the test runs.
test.each([
  ['declined', () => theo.hub.invoke('DeclineCall', convo.id), /declined the call/],
  ['accepted and ended', theoAcceptsAndLeaves, /^Call with .* ended$/],
] as const)(
  'ends an outgoing call that was %s before the server’s delayed confirmation arrives',
  async (_, happens, notice) => {
    const rung = theo.next('IncomingCall');
    const line = delayEvents(hub.getHub());
    const calling = callTheo();
    (await microphone()).allow();
    await rung;
    await happens();
    // By now the call is over on the server, while the page has heard nothing of it since the
    // events were held back. Delivering them makes it learn of the end while its own start is
    // still unfinished.
    await vi.waitFor(() => expect(line.held.join()).toContain('CallEnded'));
    line.deliver();
    await calling;
    await untilStatus('idle');
    expect(call().endNotice).toMatch(notice);
  },
);
async function theoAcceptsAndLeaves() {
  await theo.hub.invoke('AcceptCall', convo.id);
  await theo.hub.invoke('JoinCall', convo.id);
  await theo.hub.invoke('LeaveCall', convo.id);
}

test.each([
  ['made', callTheo],
  ['received', () => theo.hub.invoke('StartCall', convo.id, false)],
] as const)('the notice about a declined call disappears when the next call is %s', async (_, callAgain) => {
  const rung = theo.next('IncomingCall');
  const calling = callTheo();
  (await microphone()).allow();
  await Promise.all([calling, rung]);
  await theo.hub.invoke('DeclineCall', convo.id);
  await vi.waitFor(() => expect(call().endNotice).toMatch(/declined the call/));

  // Not awaited, because a call made here asks for a microphone that nobody allows in this test,
  // so it would not finish.
  void callAgain();
  await vi.waitFor(() => expect(call().endNotice).toBeNull());
});

test('a call that nobody answers ends after 45 seconds, without a notice', async () => {
  const rung = theo.next('IncomingCall');
  const ended = theo.next('CallEnded');
  const calling = callTheo();
  const { allow } = await microphone();
  // Faked before the microphone is allowed, so that the timer for the unanswered call is started
  // on the fake clock. Only the listed functions are replaced.
  vi.useFakeTimers({ toFake: ['Date', 'setTimeout', 'clearTimeout', 'setInterval', 'clearInterval'] });
  allow();
  await calling;
  await rung;
  // Connections stay open only while the server sends something, and the server doesn't use fake timers.
  for (let second = 0; second < 45; second += 5) {
    expect(status()).toBe('outgoing');
    for (const one of [hub.getHub(), theo.hub]) await one.invoke('GetActiveCall');
    await vi.advanceTimersByTimeAsync(5_000);
  }
  await ended;
  await untilStatus('idle');
  expect(call().endNotice).toBeNull();
});

test('a call that the server fails to start ends with a notice', async () => {
  failCalls(hub.getHub(), method => method === 'StartCall');
  const calling = callTheo();
  const { track, allow } = await microphone();
  allow();
  await calling;
  // The microphone was already open when the server failed, so it has to be closed again.
  expect([status(), track.readyState]).toEqual(['idle', 'ended']);
  expect(call().endNotice).toBe('Something went wrong. Please try again.');
});

test('if a cancelled call reaches the server late, it also ends the call that the other person has started', async () => {
  const connection = hub.getHub();
  const { invoke } = connection;
  // Replaced at once, because a promise runs its executor immediately. The first value only
  // satisfies the type checker.
  let arrive: () => void = () => undefined;
  const late = new Promise<void>(resolve => {
    arrive = resolve;
  });
  vi.spyOn(connection, 'invoke').mockImplementation(async (...call) => {
    // Both calls wait for the same promise and go on in the order in which they were made, so the
    // start reaches the server before the cancel. Theo uses his own connection and is not held up.
    if (['StartCall', 'CancelCall'].includes(call[0])) await late;
    return invoke.apply(connection, call);
  });
  const calling = callTheo();
  (await microphone()).allow();
  await untilStatus('outgoing');
  // Not awaited, because the cancel can't finish before `arrive` is called.
  void call().cancelOutgoing();
  await theo.hub.invoke('StartCall', convo.id, false);
  await untilStatus('incoming');
  // The late start meets Theo's call and is taken as accepting it. The late cancel then ends that
  // call, so Theo hears both events.
  const nextEvent = [theo.next('CallAccepted'), theo.next('CallEnded')];
  arrive();
  await Promise.all([calling, ...nextEvent]);
  await untilStatus('idle');
  vi.restoreAllMocks();
});

test('does not join a voice channel that the user leaves while the browser is still asking for the microphone', async () => {
  const joining = voice.getState().join({ channelId: 'fireplace' });
  const { track, allow } = await microphone();
  // Not awaited yet, so that the permission comes after leaving has begun but while the join is
  // still waiting.
  const leaving = voice.getState().leave();
  allow();
  await Promise.all([joining, leaving]);
  expect([track.readyState, voice.getState().channelId, voice.getState().connecting]).toEqual([
    'ended',
    null,
    false,
  ]);

  // The server doesn't know this channel, so joining fails.
  const refused = voice.getState().join({ channelId: 'fireplace' });
  (await microphone(1)).allow();
  await expect(refused).rejects.toThrow();
  // The microphone was allowed before the server refused the channel, so a failed join has to
  // close it too.
  expect([asked[1]?.track.readyState, voice.getState().channelId]).toEqual(['ended', null]);
});

test('joining a channel marks the invite to it as read, unless there are unread messages before the invite', async () => {
  const { api } = await import('#core/requests/api.ts');
  const { useSocial } = await import('#core/messages/social.ts');
  useSocial.getState().start();
  await api.sendFriendRequest('theo');
  // In Theo's list, `user` is the person he talks to, which is Maya. Her id is used for the friend
  // request and the invites.
  const [{ user }] = (await theo.request('GET', '/api/dms')).body;
  await theo.request('POST', `/api/friends/${user.id}/accept`);
  const [place] = await api.servers();
  const channels = await api.serverChannels(place?.id ?? '');
  const channelId = channels.find(({ type }) => type === 'Voice')?.id ?? '';
  // Takes the number of messages that are unread before the invite and returns how many are left
  // after joining. The invite counts as one: 0 becomes 1 and then 0 again, while 1 becomes 2 and
  // stays there, so that the message about the soup isn't marked as read unseen.
  const countAfterJoining = async (before: number) => {
    await theo.hub.invoke('InviteToVoice', channelId, user.id);
    const count = () => useSocial.getState().unread[convo.id];
    // The invite has to be counted before the user joins, or there would be nothing to mark as
    // read.
    await vi.waitFor(() => expect(count()).toBe(before + 1));
    const joining = voice.getState().join({ channelId });
    // The length is read right after `join` has been called and is the index of its request only
    // as long as `join` doesn't ask for the microphone synchronously.
    (await microphone(asked.length)).allow();
    await joining;
    await voice.getState().leave();
    return count();
  };
  expect(await countAfterJoining(0)).toBe(0);
  await theo.hub.invoke('SendDirectMessage', convo.id, 'Soup is ready', null, null);
  expect(await countAfterJoining(1)).toBe(2);
});
