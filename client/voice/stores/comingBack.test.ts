// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { wait } from '#core/async.ts';
import { createFaultyConnection, type FaultyConnection } from '#core/testing/faultyConnection.ts';
import { delayEvents, failCalls } from '#core/testing/hubEvents.ts';
import { closePage } from '#core/testing/page.ts';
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
  // Joining waits for the microphone, so it can't be awaited before the request in `asked` is
  // allowed. That request stays `asked[0]`, and the next camera or microphone that a test opens is
  // `asked[1]`.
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
  // She is offline during the ban, so the page can't know of it yet and still shows the channel.
  expect(voice.getState().channelId).toBe(fire);
  connection.mend();
  await until(() => expect(voice.getState().channelId).toBeNull());
  expect(asked[0]?.track.readyState).toBe('ended');
});

test('mutes the user and turns off their camera after a long sleep', async () => {
  const { superviseHub } = await import('#core/hub/supervision.ts');
  onTestFinished(superviseHub(vi.fn()));
  const showing = voice.getState().toggleCamera();
  await until(() => expect(asked).toHaveLength(2));
  asked[1]?.allow();
  await showing;
  const wakeAfter = async (minutes: number) => {
    // Just the `keydown` listeners see the later time. The real clock is back before anything is
    // awaited, so the wait below isn't affected.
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
  // After 600 minutes, waking has already muted her. The toggle that follows must not undo this,
  // or the press that wakes the page would open the microphone. After 2 minutes, it was the toggle
  // that muted her.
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
  // Theo is in Fire and nobody else is in Sofa, so an entry here would be left over from the old
  // channel.
  expect([voice.getState().channelId, voice.getState().peers]).toEqual([sofa, {}]);
});

test('leaves the channel if another device takes over before the server has confirmed the join', async () => {
  const sofa = await addChannel('Sofa');
  const phone = await signIn(server, 'maya', 'porch-light');
  await theo.hub.invoke('JoinVoice', sofa);
  const { getHub } = await import('#core/hub/chatHub.ts');
  const joining = voice.getState().join({ channelId: sofa, serverId: porch });
  await until(() => expect(asked).toHaveLength(2));
  // Shadows the outer `connection`. This one holds hub events back until `deliver`, so the page
  // doesn't learn of the phone's join before then.
  const connection = delayEvents(getHub());
  const here = theo.next('VoicePeerJoined');
  asked[1]?.allow();
  // Theo is already in Sofa and sees her arrive, so the server has handled this join before the
  // phone joins Fire. Otherwise the order of the two joins would be uncertain.
  await here;
  await phone.hub.invoke('JoinVoice', fire);
  await until(() => expect(connection.held.join()).toContain('VoiceMoved'));
  connection.deliver();
  await joining;
  await until(() => expect(voice.getState().channelId).toBeNull());
});

test('a join that fails on the server is not repeated, and closes the microphone', async () => {
  const sofa = await addChannel('Sofa');
  const { getHub } = await import('#core/hub/chatHub.ts');
  let tries = 0;
  // `++tries > 0` is true for each attempt, so it counts them while making them fail. Because of
  // `&&`, other methods are neither counted nor failed.
  failCalls(getHub(), method => method === 'JoinVoice' && ++tries > 0);
  const joining = voice.getState().join({ channelId: sofa, serverId: porch });
  await until(() => expect(asked).toHaveLength(2));
  asked[1]?.allow();
  await expect(joining).rejects.toThrow('Could not join the voice channel. Please try again.');
  expect([tries, voice.getState().channelId, asked[1]?.track.readyState]).toEqual([1, null, 'ended']);
});

test.each(['ResumeVoice', 'JoinVoice'] as const)(
  'after a reconnect, stays in the channel unless the server fails to handle both requests to continue (%s)',
  async lastFailing => {
    const { getHub } = await import('#core/hub/chatHub.ts');
    const sent: string[] = [];
    // `ResumeVoice` fails in both cases, but `JoinVoice` fails just when it is `lastFailing`. So
    // with 'ResumeVoice' the second request succeeds and she stays, and with 'JoinVoice' both fail
    // and she is out.
    failCalls(getHub(), method => {
      const isRejoin = method === 'ResumeVoice' || method === 'JoinVoice';
      if (isRejoin) sent.push(method);
      return isRejoin && (method === 'ResumeVoice' || method === lastFailing);
    });
    await whileOffline();
    const isStaying = lastFailing === 'ResumeVoice';
    await until(() => expect(voice.getState().channelId).toBe(isStaying ? fire : null));
    await until(() => expect(sent).toEqual(['ResumeVoice', 'JoinVoice']));
    expect(asked[0]?.track.readyState).toBe(isStaying ? 'live' : 'ended');
  },
);

test('does not leave the caller waiting when the user accepts, goes offline and hangs up', async () => {
  const { useCall, stop } = await theoCalls();
  const answered = theo.next('CallAccepted');
  connection.delayBy(() => 300);
  void useCall.getState().acceptIncoming();
  await until(() => expect(asked).toHaveLength(2));
  asked[1]?.allow();
  // Theo's event shows that the server knows of the accept. Because of the delay, her page may
  // still be waiting for the answer when the connection is cut.
  await answered;
  const ended = theo.next('CallEnded');
  connection.cut();
  // This resolves without a connection, because `endCall` ends the call on the page first and
  // ignores a failing `LeaveCall`. Theo must get his event before the connection is mended.
  await useCall.getState().endCall();
  await ended;
  connection.delayBy(() => 0);
  connection.mend();
  stop();
});

/** Theo calls Maya, and her page rings. */
async function theoCalls() {
  const { useCall } = await import('./call.ts');
  // This subscribes to the hub events, so it has to run before Theo calls, or the page would miss
  // `IncomingCall`. She is still in the voice channel, so answering makes the second request in
  // `asked`.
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

test.each(['still calls', 'has cancelled'])(
  'stops ringing when the connection is lost, and rings again on reconnect only if the caller %s',
  async caller => {
    const { useCall, stop, conversation } = await theoCalls();
    await whileOffline(async () => {
      // Waiting for `idle` before the caller cancels shows that the lost connection stopped the
      // ringing, not the cancellation.
      await until(() => expect(useCall.getState().status).toBe('idle'));
      expect(useCall.getState().endNotice).toBe('Call cancelled: connection interrupted');
      if (caller === 'has cancelled') await theo.hub.invoke('CancelCall', conversation);
    });
    // The answer isn't used. The request is a round trip, so an `IncomingCall` that the server
    // sent before answering has arrived by now. Without it, the cancelled case could pass before a
    // wrong ring came in.
    await (await import('#core/hub/chatHub.ts')).getHub().invoke('GetActiveCall');
    expect(useCall.getState().status).toBe(caller === 'still calls' ? 'incoming' : 'idle');
    stop();
  },
);

test.each<{
  open: string;
  begin(): Promise<unknown>;
  /** The event that tells Theo that Maya is offline. */
  noticed?: 'CallEnded';
  /**
   * Ends the first call while she is offline. The case without it relies on the server ending the
   * call when her connection is lost.
   */
  end?(conversation: string): Promise<unknown>;
}>([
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
      // `startCall` opens the microphone before it sends `StartCall`, so Theo's side can't ring
      // until this request is allowed.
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
    // Has to be read now, because losing the connection resets `conversationId` to null.
    const before = useCall.getState().conversationId ?? '';
    const whenNoticed = noticed && theo.next(noticed);
    await whileOffline(async () => {
      // The first call must be over on the server before Sam calls, or he could be told that she
      // is busy. When she is the caller, Theo's `CallEnded` shows this. Otherwise `whenNoticed` is
      // undefined, and Theo cancels in the next step.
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
  // Her page doesn't hear of the accept from here on, so its status is still `outgoing` when the
  // connection is cut. `endRinging` then ends the call there without notifying the server,
  // although Theo has already joined.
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

test('a call continues after a second disconnect, even if the response to rejoining was lost', async () => {
  const { useCall, stop } = await theoCalls();
  const accepting = useCall.getState().acceptIncoming();
  await until(() => expect(asked).toHaveLength(2));
  asked[1]?.allow();
  await accepting;

  // The test takes this event as the sign that the server has handled her return, which her own
  // page may not know yet.
  const whenBack = () => theo.next('ActiveCallChanged');
  connection.cut();
  connection.delayBy(() => 300);
  const first = whenBack();
  connection.mend();
  await first;
  // The server has handled the first return, but its answer is delayed by 300 ms and is lost with
  // this cut. The page has to return again without knowing that it was already let in.
  connection.cut();
  connection.delayBy(() => 0);
  const second = whenBack();
  connection.mend();
  await second;
  await (await import('#core/hub/chatHub.ts')).getHub().invoke('GetActiveCall');
  // If the second return had failed, `handleReconnected` would have ended the call, which sets the
  // status to `idle` and shows a notice.
  expect(useCall.getState()).toMatchObject({ status: 'active', endNotice: null });
  await useCall.getState().endCall();
  stop();
});
