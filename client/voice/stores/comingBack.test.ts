// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { wait } from '#core/async.ts';
import { createFaultyConnection, type FaultyConnection } from '#core/testing/faultyConnection.ts';
import { delayEvents, failCalls } from '#core/testing/hubEvents.ts';
import { changeTimeouts, closePage } from '#core/testing/page.ts';
import { type LocalServer, startLocalServer } from '../../../localserver/server.ts';
import { inviteFriend, signIn } from '../../../localserver/testPerson.ts';

import { type GuestPage, openGuestPage } from '../testing/guestPage.ts';

vi.setConfig({ testTimeout: 30_000 });

/** Maya's page, which has a bad connection, and Theo. She is in a voice channel on his server. */
let server: LocalServer;
let connection: FaultyConnection;
let { theo, maya, porch, fire, addChannel, asked, voice } = {} as GuestPage;

beforeEach(async () => {
  server = await startLocalServer();
  connection = await createFaultyConnection(server);
  ({ theo, maya, porch, fire, addChannel, asked, voice } = await openGuestPage(server, connection));
  voice.getState().start();
  const joining = voice.getState().join({ channelId: fire, channelName: 'Fire', serverId: porch });
  await vi.waitFor(() => expect(asked).toHaveLength(1));
  asked[0]?.allow();
  await joining;
});
afterEach(async () => {
  await voice.getState().leave();
  await closePage(server);
  await connection.close();
});

const until = (check: () => void) => vi.waitFor(check);

test('leaves the channel and closes the microphone when the server refuses a reconnect', async () => {
  connection.cut();
  await theo.request('POST', `/api/servers/${porch}/moderation/members/${maya}/ban`, {});
  expect(voice.getState().channelId).toBe(fire);
  connection.mend();
  await until(() => expect(voice.getState().channelId).toBeNull());
  expect(asked[0]?.track.readyState).toBe('ended');
});

test('a user who hung up while offline is removed from the channel on reconnect', async () => {
  const listed = theo.next('VoicePresenceChanged');
  connection.cut();
  await listed;
  await theo.hub.invoke('JoinVoice', fire);
  const left = theo.next('VoicePeerLeft');
  await voice.getState().leave();
  connection.mend();
  expect(await left).toMatchObject({ dropped: false });
});

test('mutes the user and turns off their camera after a long sleep', async () => {
  const { superviseHub } = await import('#core/hub/supervision.ts');
  onTestFinished(superviseHub(vi.fn()));
  const showing = voice.getState().toggleCamera();
  await until(() => expect(asked).toHaveLength(2));
  asked[1]?.allow();
  await showing;
  const wakeAfter = async (minutes: number) => {
    const clock = vi.spyOn(Date, 'now').mockReturnValue(Date.now() + minutes * 60_000);
    window.dispatchEvent(new Event('keydown'));
    clock.mockRestore();
    const isMutedImmediately = voice.getState().muted;
    // The press that wakes the page is on the mute button.
    voice.getState().toggleMute();
    await wait(600);
    return { ...voice.getState(), isMutedImmediately };
  };
  expect(await wakeAfter(2)).toMatchObject({ isMutedImmediately: false, cameraOn: true, muted: true });
  voice.getState().toggleMute();
  expect(await wakeAfter(600)).toMatchObject({
    isMutedImmediately: true,
    channelId: fire,
    cameraOn: false,
    muted: true,
  });
});

test('closing the page immediately removes the user from the voice channel', async () => {
  await theo.hub.invoke('JoinVoice', fire);
  const left = theo.next('VoicePeerLeft');
  window.dispatchEvent(new Event('pagehide'));
  expect(await left).toMatchObject({ userId: maya, dropped: false });
});

test('does not show people from the previous channel after switching on a slow connection', async () => {
  const sofa = await addChannel('Sofa');
  connection.delayBy(() => 200);
  const joining = voice.getState().join({ channelId: sofa });
  // Theo joins while the message that Maya has left is still on its way.
  await theo.hub.invoke('JoinVoice', fire);
  await until(() => expect(asked).toHaveLength(2));
  asked[1]?.allow();
  await joining;
  expect([voice.getState().channelId, voice.getState().peers]).toEqual([sofa, {}]);
});

test('a late event about another device taking over the channel does not end a newer join', async () => {
  const phone = await signIn(server, 'maya', 'porch-light');
  connection.delayBy(() => 300);
  await phone.hub.invoke('JoinVoice', fire);
  void voice.getState().leave();
  const joining = voice.getState().join({ channelId: fire, channelName: 'Fire', serverId: porch });
  await until(() => expect(asked).toHaveLength(2));
  asked[1]?.allow();
  await joining;
  const here = theo.next('VoiceParticipants');
  await theo.hub.invoke('JoinVoice', fire);
  expect([voice.getState().channelId, (await here).participants.length]).toEqual([fire, 1]);
});

test('leaves the channel if another device takes over before the server has confirmed the join', async () => {
  const sofa = await addChannel('Sofa');
  const phone = await signIn(server, 'maya', 'porch-light');
  await theo.hub.invoke('JoinVoice', sofa);
  const { getHub } = await import('#core/hub/chatHub.ts');
  const joining = voice.getState().join({ channelId: sofa, serverId: porch });
  await until(() => expect(asked).toHaveLength(2));
  const connection = delayEvents(getHub());
  const here = theo.next('VoicePeerJoined');
  asked[1]?.allow();
  await here;
  await phone.hub.invoke('JoinVoice', fire);
  await until(() => expect(connection.held.join()).toContain('VoiceMoved'));
  connection.deliver();
  await joining;
  await until(() => expect(voice.getState().channelId).toBeNull());
});

test('still shows that the user is in the channel on their phone after they cancel a join while offline', async () => {
  const { useVoicePresence } = await import('#core/people/voicePresence.ts');
  const { getChannelsElsewhere } = await import('./voice.ts');
  const elsewhere = () => getChannelsElsewhere({ ...useVoicePresence.getState(), ...voice.getState() });
  onTestFinished(useVoicePresence.getState().start());
  const phone = await signIn(server, 'maya', 'porch-light');
  await phone.hub.invoke('JoinVoice', fire);
  await until(() => expect(voice.getState().channelId).toBeNull());
  await until(() => expect(elsewhere()).toEqual([fire]));
  await whileOffline(async () => {
    const joining = voice.getState().join({ channelId: fire, serverId: porch });
    await until(() => expect(asked).toHaveLength(2));
    await voice.getState().leave();
    asked[1]?.allow();
    await joining;
  });
  await until(() => expect(elsewhere()).toEqual([fire]));
});

test('completes a join even if its response was lost', async () => {
  const sofa = await addChannel('Sofa');
  await theo.hub.invoke('JoinVoice', sofa);
  connection.loseAnswers();
  const joining = voice.getState().join({ channelId: sofa, serverId: porch });
  await until(() => expect(asked).toHaveLength(2));
  const seen = theo.next('VoicePeerJoined');
  asked[1]?.allow();
  await seen;
  connection.mend();
  await joining;
  expect(voice.getState()).toMatchObject({ channelId: sofa, connecting: false });
  expect(Object.values(voice.getState().peers)).toMatchObject([{ userId: theo.id }]);
});

test('retries a join with growing delays while the server fails, and joins once it works again', async () => {
  const sofa = await addChannel('Sofa');
  const { getHub } = await import('#core/hub/chatHub.ts');
  const { Failure } = await import('#core/requests/failure.ts');
  const invoke = vi.spyOn(getHub(), 'invoke').mockRejectedValue(new Failure('unknown', ''));
  const tries = () => invoke.mock.calls.filter(([name]) => /^(Join|Resume)Voice/.test(name)).length;
  const joining = voice.getState().join({ channelId: sofa, serverId: porch });
  await until(() => expect(asked).toHaveLength(2));
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] });
  onTestFinished(() => void vi.useRealTimers());
  asked[1]?.allow();
  await until(() => expect(tries()).toBe(1));
  await vi.advanceTimersByTimeAsync(20_000);
  expect(tries()).toBe(5);
  invoke.mockRestore();
  await vi.advanceTimersByTimeAsync(15_000);
  await joining;
  expect(voice.getState()).toMatchObject({ channelId: sofa, connecting: false });
});

test('sends an unmute again after the server failed to handle it, so that others can hear the user', async () => {
  await theo.hub.invoke('JoinVoice', fire);
  const muted = theo.next('VoiceStateChanged');
  voice.getState().toggleMute();
  expect(await muted).toMatchObject({ userId: maya, muted: true });
  let failures = 0;
  failCalls((await import('#core/hub/chatHub.ts')).getHub(), name => name === 'VoiceState' && failures++ < 1);
  const unmuted = theo.next('VoiceStateChanged');
  voice.getState().toggleMute();
  expect(await unmuted).toMatchObject({ userId: maya, muted: false });
});

test('does not leave the caller waiting when the user accepts, goes offline and hangs up', async () => {
  const { useCall, stop } = await theoCalls();
  const answered = theo.next('CallAccepted');
  connection.delayBy(() => 300);
  void useCall.getState().acceptIncoming();
  await until(() => expect(asked).toHaveLength(2));
  asked[1]?.allow();
  await answered;
  connection.cut();
  connection.delayBy(() => 0);
  await useCall.getState().endCall();
  const ended = theo.next('CallEnded');
  connection.mend();
  await ended;
  stop();
});

/** Theo calls Maya, and her page rings. */
async function theoCalls() {
  const { useCall } = await import('./call.ts');
  const stop = useCall.getState().start();
  const conversation: string = (await theo.request('POST', '/api/dms', { userId: maya })).body.id;
  await theo.hub.invoke('StartCall', conversation, false);
  await until(() => expect(useCall.getState().status).toBe('incoming'));
  return { useCall, stop, conversation };
}

/** Runs `happens` while Maya is offline. */
async function whileOffline(happens: () => Promise<unknown> = async () => undefined) {
  const { waitForConnection } = await import('#core/hub/chatHub.ts');
  connection.cut();
  await happens();
  const up = waitForConnection();
  connection.mend();
  await up;
}

test('keeps ringing after a reconnect', async () => {
  const { useCall, stop } = await theoCalls();
  await whileOffline();
  // A call that was not announced again would have ended in this time.
  await new Promise(resolve => setTimeout(resolve, 3_500));
  expect(useCall.getState()).toMatchObject({ status: 'incoming', endNotice: null });
  stop();
});

test('an offline device stops ringing after 45 seconds', async () => {
  const { RINGS_FOR_MS } = await import('./incomingCalls.ts');
  changeTimeouts(ms => (ms === RINGS_FOR_MS ? 500 : ms));
  const { useCall, stop } = await theoCalls();
  connection.cut();
  await until(() =>
    expect(useCall.getState()).toMatchObject({
      status: 'idle',
      endNotice: 'Call cancelled: connection interrupted',
    }),
  );
  connection.mend();
  stop();
});

test('stops ringing after a reconnect if the caller has cancelled', async () => {
  const { useCall, stop, conversation } = await theoCalls();
  await whileOffline(() => theo.hub.invoke('CancelCall', conversation));
  await until(() =>
    expect(useCall.getState()).toMatchObject({
      status: 'idle',
      endNotice: 'Call cancelled: connection interrupted',
    }),
  );
  stop();
});

test('does not keep ringing after a long sleep', async () => {
  const { useCall, stop } = await theoCalls();
  const { emitSlept } = await import('#core/hub/missed.ts');
  const sleepFor = (seconds: number) => {
    vi.spyOn(Date, 'now').mockReturnValueOnce(Date.now() + seconds * 1_000);
    emitSlept(Promise.resolve(false));
    return useCall.getState().status;
  };
  expect([sleepFor(30), sleepFor(60)]).toEqual(['incoming', 'idle']);
  stop();
});

test('a call that was accepted while offline starts on reconnect', async () => {
  const { useCall, stop } = await theoCalls();
  const accepting = useCall.getState().acceptIncoming();
  await until(() => expect(asked).toHaveLength(2));
  connection.cut();
  asked[1]?.allow();
  await until(() => expect(useCall.getState().status).toBe('active'));
  const answered = theo.next('CallAccepted');
  connection.mend();
  await Promise.all([answered, accepting]);
  expect(useCall.getState()).toMatchObject({ status: 'active', connecting: false });
  stop();
});

test('stays in the call when the response to an earlier attempt to accept it arrives late', async () => {
  const { getHub } = await import('#core/hub/chatHub.ts');
  const { REQUEST_TIMEOUT_MS } = await import('#core/hub/supervision.ts');
  const { useCall, stop } = await theoCalls();
  const { setTimeout: begin } = globalThis;
  let answerLate: () => void = () => undefined;
  let tries = 0;
  failCalls(
    getHub(),
    method => method === 'AcceptCall' && ++tries === 1,
    () => {
      // The page would wait half a minute for this response. The test doesn't.
      changeTimeouts(ms => (ms === REQUEST_TIMEOUT_MS ? 0 : ms));
      queueMicrotask(() => vi.stubGlobal('setTimeout', begin));
      return new Promise<never>(resolve => {
        answerLate = resolve as () => void;
      });
    },
  );
  const accepting = useCall.getState().acceptIncoming();
  await until(() => expect(asked).toHaveLength(2));
  asked[1]?.allow();
  await accepting;
  answerLate();
  await getHub().invoke('GetActiveCall');
  expect([tries, useCall.getState().connecting]).toEqual([2, false]);
  stop();
});

test.each<{
  open: string;
  begin(): Promise<unknown>;
  /** The event that tells Theo that Maya is offline. */
  noticed?: 'CallPeerLeft' | 'CallEnded';
  end?(conversation: string): Promise<unknown>;
}>([
  {
    open: 'in a call',
    async begin() {
      const { useCall, conversation } = await theoCalls();
      void useCall.getState().acceptIncoming();
      await until(() => expect(asked).toHaveLength(2));
      asked[1]?.allow();
      await until(() => expect(useCall.getState()).toMatchObject({ status: 'active', connecting: false }));
      await theo.hub.invoke('JoinCall', conversation);
    },
    noticed: 'CallPeerLeft',
    end: (id: string) => theo.hub.invoke('LeaveCall', id),
  },
  {
    open: 'being called',
    begin: theoCalls,
    end: (id: string) => theo.hub.invoke('CancelCall', id),
  },
  {
    open: 'calling',
    async begin() {
      const { useCall } = await import('./call.ts');
      const { id, user } = await (await import('#core/requests/api.ts')).api.openDm(theo.id);
      const ringing = theo.next('IncomingCall');
      void useCall.getState().startCall(id, user, false);
      await until(() => expect(asked).toHaveLength(2));
      asked[1]?.allow();
      await ringing;
    },
    noticed: 'CallEnded',
  },
])(
  'a user who goes offline while $open hears the next call ring on reconnect',
  async ({ begin, noticed, end }) => {
    const { useCall } = await import('./call.ts');
    const { api } = await import('#core/requests/api.ts');
    const stop = useCall.getState().start();
    const sam = await inviteFriend(server, 'sam', (await api.createInvite()).code);
    const { code } = (await theo.request('POST', `/api/servers/${porch}/invites`)).body;
    await sam.request('POST', '/api/servers/join', { code });
    const withSam = (await api.openDm(sam.id)).id;
    await begin();
    const before = useCall.getState().conversationId ?? '';
    const whenNoticed = noticed && theo.next(noticed);
    await whileOffline(async () => {
      await whenNoticed;
      await end?.(before);
      await sam.hub.invoke('StartCall', withSam, false);
    });
    await until(() =>
      expect(useCall.getState()).toMatchObject({ status: 'incoming', other: { id: sam.id } }),
    );
    await useCall.getState().declineIncoming();
    stop();
  },
);

test('does not leave the other person waiting when the caller goes offline just as they accept', async () => {
  const { useCall } = await import('./call.ts');
  const stop = useCall.getState().start();
  const { id, user } = await (await import('#core/requests/api.ts')).api.openDm(theo.id);
  const ringing = theo.next('IncomingCall');
  const calling = useCall.getState().startCall(id, user, false);
  await until(() => expect(asked).toHaveLength(2));
  asked[1]?.allow();
  await Promise.all([ringing, calling]);
  connection.hang();
  await theo.hub.invoke('AcceptCall', id);
  await theo.hub.invoke('JoinCall', id);
  connection.cut();
  const ended = theo.next('CallEnded');
  connection.mend();
  await ended;
  expect(useCall.getState().status).toBe('idle');
  stop();
});

test('rings when the same friend calls again after the connection dropped while accepting', async () => {
  const { getHub } = await import('#core/hub/chatHub.ts');
  const { useCall, stop, conversation } = await theoCalls();
  let isLost = true;
  failCalls(getHub(), method => isLost && method === 'JoinCall');
  const accepting = useCall.getState().acceptIncoming();
  await until(() => expect(asked).toHaveLength(2));
  asked[1]?.allow();
  await until(() => expect(useCall.getState().connecting).toBe(true));
  await whileOffline(async () => {
    await theo.hub.invoke('LeaveCall', conversation);
    await theo.hub.invoke('StartCall', conversation, false);
    isLost = false;
  });
  await accepting;
  await until(() => expect(useCall.getState().status).toBe('incoming'));
  stop();
});

test('a call continues after a second disconnect, even if the response to rejoining was lost', async () => {
  const { useCall, stop } = await theoCalls();
  const accepting = useCall.getState().acceptIncoming();
  await until(() => expect(asked).toHaveLength(2));
  asked[1]?.allow();
  await accepting;

  const whenBack = () => theo.next('ActiveCallChanged');
  connection.cut();
  connection.delayBy(() => 300);
  const first = whenBack();
  connection.mend();
  await first;
  connection.cut();
  connection.delayBy(() => 0);
  const second = whenBack();
  connection.mend();
  await second;
  await (await import('#core/hub/chatHub.ts')).getHub().invoke('GetActiveCall');
  expect(useCall.getState()).toMatchObject({ status: 'active', endNotice: null });
  await useCall.getState().endCall();
  stop();
});
