// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { wait } from '#core/async.ts';
import { type BadLine, badLine } from '#core/testing/badLine.ts';
import { failAt, stall } from '#core/testing/hubEvents.ts';
import { changeWaits, closePage } from '#core/testing/page.ts';
import { type LocalServer, startLocalServer } from '../../../localserver/server.ts';
import { inviteFriend, signIn } from '../../../localserver/testPerson.ts';

import { type GuestPage, openGuestPage } from '../testing/guestPage.ts';

vi.setConfig({ testTimeout: 30_000 });

/** Maya's page, at the far end of a bad line, and Theo, in whose server she sits in a voice channel. */
let server: LocalServer;
let line: BadLine;
let { theo, maya, porch, fire, addChannel, asked, voice } = {} as GuestPage;

beforeEach(async () => {
  server = await startLocalServer();
  line = await badLine(server);
  ({ theo, maya, porch, fire, addChannel, asked, voice } = await openGuestPage(server, line));
  voice.getState().start();
  const joining = voice.getState().join({ channelId: fire, channelName: 'Fire', serverId: porch });
  await vi.waitFor(() => expect(asked).toHaveLength(1), { timeout: 10_000 });
  asked[0]?.allow();
  await joining;
});
afterEach(async () => {
  await voice.getState().leave();
  await closePage(server);
  await line.close();
});

const until = (look: () => void) => vi.waitFor(look, { timeout: 20_000 });

test('a refused return ends the talk, closes the microphone and says why', async () => {
  line.cut();
  await theo.ask('POST', `/api/servers/${porch}/moderation/members/${maya}/ban`, {});
  expect(voice.getState().channelId).toBe(fire);
  line.mend();
  await until(() =>
    expect(voice.getState()).toMatchObject({
      channelId: null,
      notice: { text: 'You have left Fire: its server was deleted, or you are no longer a member.' },
    }),
  );
  expect(asked[0]?.track.readyState).toBe('ended');
});

test('after hanging up while the line is away, one is gone for the others as soon as it is back', async () => {
  const listed = theo.next('VoicePresenceChanged');
  line.cut();
  await listed;
  await theo.hub.invoke('JoinVoice', fire);
  const left = theo.next('VoicePeerLeft');
  await voice.getState().leave();
  line.mend();
  expect(await left).toMatchObject({ dropped: false });
});

test('after a night with the lid closed, nobody hears who opens it', async () => {
  const { superviseHub } = await import('#core/hub/supervision.ts');
  const end = superviseHub(vi.fn());
  const { getHub } = await import('#core/hub/chatHub.ts');
  const wakeAfter = async (minutes: number, press?: () => void, lastId = 'given up') => {
    // The page was awake until now.
    const id = vi.spyOn(getHub(), 'connectionId', 'get').mockReturnValue(lastId);
    window.dispatchEvent(new Event('keydown'));
    id.mockRestore();
    const clock = vi.spyOn(Date, 'now').mockReturnValue(Date.now() + minutes * 60_000);
    window.dispatchEvent(new Event('keydown'));
    clock.mockRestore();
    press?.();
    await wait(400);
    return voice.getState();
  };
  expect(await wakeAfter(2)).toMatchObject({ channelId: fire, muted: false });
  // Only the page stood still, and the others have heard her all the time.
  expect(await wakeAfter(30, undefined, getHub().connectionId ?? '')).toMatchObject({ muted: false });
  expect(await wakeAfter(600)).toMatchObject({ channelId: fire, muted: true, notice: { kind: 'muted' } });
  // The press that wakes the page does what its button says.
  const press = () => voice.getState().toggleMute();
  expect(await wakeAfter(600, press)).toMatchObject({ muted: false });
  expect(await wakeAfter(600, press)).toMatchObject({ muted: true });
  press();
  const held = vi.spyOn(document, 'querySelector').mockReturnValue(document.body);
  await wakeAfter(600);
  press();
  held.mockRestore();
  await wait(400);
  expect(voice.getState().muted).toBe(true);

  // The lid is open, and the screen still locked.
  press();
  const hidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(true);
  expect(await wakeAfter(600)).toMatchObject({ muted: true, notice: null });
  hidden.mockRestore();
  window.dispatchEvent(new Event('focus'));
  await vi.waitFor(() => expect(voice.getState().notice?.text).toEqual(expect.any(String)));
  end();
});

test('whoever closes the page in a voice channel is gone for the others at once', async () => {
  await theo.hub.invoke('JoinVoice', fire);
  const left = theo.next('VoicePeerLeft');
  window.dispatchEvent(new Event('pagehide'));
  expect(await left).toMatchObject({ userId: maya, dropped: false });
});

test('after a change of channel on a slow line, nobody of the first one is in the second', async () => {
  const sofa = await addChannel('Sofa');
  line.delayBy(() => 200);
  const joining = voice.getState().join({ channelId: sofa });
  // He sits down while the line still carries her farewell.
  await theo.hub.invoke('JoinVoice', fire);
  await until(() => expect(asked).toHaveLength(2));
  asked[1]?.allow();
  await joining;
  expect([voice.getState().channelId, voice.getState().peers]).toEqual([sofa, {}]);
});

test('the late word that another device has taken the channel ends no newer stay there', async () => {
  const phone = await signIn(server, 'maya', 'porch-light');
  line.delayBy(() => 300);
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

test('a stay ends that another device has taken over before the server said that it has begun', async () => {
  const sofa = await addChannel('Sofa');
  const phone = await signIn(server, 'maya', 'porch-light');
  await theo.hub.invoke('JoinVoice', sofa);
  const { getHub } = await import('#core/hub/chatHub.ts');
  const joining = voice.getState().join({ channelId: sofa, serverId: porch });
  await until(() => expect(asked).toHaveLength(2));
  const line = stall(getHub());
  const here = theo.next('VoicePeerJoined');
  asked[1]?.allow();
  await here;
  await phone.hub.invoke('JoinVoice', fire);
  await until(() => expect(line.held.join()).toContain('VoiceMoved'));
  line.deliver();
  await joining;
  await until(() => expect(voice.getState().channelId).toBeNull());
});

test('a join that got lost while the own phone talks ends with a word', async () => {
  const phone = await signIn(server, 'maya', 'porch-light');
  await phone.hub.invoke('JoinVoice', fire);
  await until(() => expect(voice.getState().channelId).toBeNull());
  expect(voice.getState().notice).toBeNull();

  const joining = voice.getState().join({ channelId: fire, channelName: 'Fire', serverId: porch });
  await until(() => expect(asked).toHaveLength(2));
  const { getHub } = await import('#core/hub/chatHub.ts');
  const invoke = vi.spyOn(getHub(), 'invoke');
  line.hang();
  asked[1]?.allow();
  await until(() => expect(invoke).toHaveBeenCalledWith('JoinVoice', fire));
  line.cut();
  line.mend();
  await joining;
  await until(() =>
    expect(voice.getState()).toMatchObject({
      channelId: null,
      notice: { text: expect.stringMatching(/on another device/) },
    }),
  );
});

test('a join that is given up on a broken line leaves the talk of the own phone in sight', async () => {
  const { useVoicePresence } = await import('#core/people/voicePresence.ts');
  const { channelsElsewhere } = await import('./voice.ts');
  onTestFinished(useVoicePresence.getState().start());
  const phone = await signIn(server, 'maya', 'porch-light');
  await phone.hub.invoke('JoinVoice', fire);
  await until(() => expect(voice.getState().channelId).toBeNull());
  await until(() => expect(channelsElsewhere()).toEqual([fire]));
  await inGap(async () => {
    const joining = voice.getState().join({ channelId: fire, serverId: porch });
    await until(() => expect(asked).toHaveLength(2));
    await voice.getState().leave();
    asked[1]?.allow();
    await joining;
  });
  await until(() => expect(channelsElsewhere()).toEqual([fire]));
});

test('leaving and coming back while the line is away mutes nobody', async () => {
  const { useVoicePresence } = await import('#core/people/voicePresence.ts');
  onTestFinished(useVoicePresence.getState().start());
  useVoicePresence.setState({ users: { [fire]: [maya] } });
  line.cut();
  await voice.getState().leave();
  const joining = voice.getState().join({ channelId: fire, channelName: 'Fire', serverId: porch });
  await until(() => expect(asked).toHaveLength(2));
  asked[1]?.allow();
  line.mend();
  await joining;
  expect(voice.getState()).toMatchObject({ channelId: fire, muted: false });
});

test('leaving while the line is away does not look like talking on another device', async () => {
  const { useVoicePresence } = await import('#core/people/voicePresence.ts');
  onTestFinished(useVoicePresence.getState().start());
  useVoicePresence.setState({ users: { [fire]: [maya] } });
  line.cut();
  await voice.getState().leave();
  onTestFinished((await import('./own/heardElsewhere.ts')).followHeardElsewhere());
  (await import('./own/ownSound.ts')).toggleOwnSound('muted');
  expect(voice.getState().notice).toBeNull();
});

test('a friend whose connection is lost tells nothing of the own one, until they are back', async () => {
  const { worstPeer } = await import('../controls/linkText.ts');
  const worst = () => worstPeer(voice.getState().peers)?.[0] ?? null;
  const sofa = await addChannel('Sofa');
  await theo.hub.invoke('JoinVoice', sofa);
  const joining = voice.getState().join({ channelId: sofa, serverId: porch });
  await until(() => expect(asked).toHaveLength(2));
  asked[1]?.allow();
  await joining;
  const lostId = theo.hub.connectionId ?? '';
  await until(() => expect(worst()).toBe(lostId));
  await theo.hub.stop();
  await until(() => expect(worst()).toBeNull());
  await theo.hub.start();
  await theo.hub.invoke('ResumeVoice', sofa, lostId);
  await until(() => expect(worst()).toBe(theo.hub.connectionId));
});

test('a join whose answer got lost counts all the same', async () => {
  const sofa = await addChannel('Sofa');
  await theo.hub.invoke('JoinVoice', sofa);
  line.loseAnswers();
  const joining = voice.getState().join({ channelId: sofa, serverId: porch });
  await until(() => expect(asked).toHaveLength(2));
  const seen = theo.next('VoicePeerJoined');
  asked[1]?.allow();
  await seen;
  line.mend();
  await joining;
  expect(voice.getState()).toMatchObject({ channelId: sofa, connecting: false });
  expect(Object.values(voice.getState().peers)).toMatchObject([{ userId: theo.id }]);
});

test('a server that fails at letting anybody in is asked ever less often, and lets them in once it can', async () => {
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

test('unmuting without the server says that nobody hears the user yet', async () => {
  voice.getState().toggleMute();
  line.cut();
  voice.getState().toggleMute();
  await until(() =>
    expect(voice.getState().notice?.text).toBe('Others hear you again once Quorvel has reconnected.'),
  );
});

test('a picture that is turned on without the server says that nobody sees it yet, and not of one that they see', async () => {
  const show = async (toggle: 'toggleCamera' | 'toggleScreen', number: number) => {
    const showing = voice.getState()[toggle]();
    await until(() => expect(asked).toHaveLength(number + 1));
    asked[number]?.allow();
    await showing;
  };
  await theo.hub.invoke('JoinVoice', fire);
  const seen = theo.next('VideoKindsChanged', ({ cameraStreamId }) => cameraStreamId !== null);
  await show('toggleCamera', 1);
  await seen;
  const { getHub } = await import('#core/hub/chatHub.ts');
  // By then she has the answer to that, too.
  await getHub().invoke('GetActiveCall');
  line.cut();
  await until(() => expect(getHub().state).not.toBe('Connected'));
  // The others need no word from the server to see it again.
  await voice.getState().toggleCamera();
  await show('toggleCamera', 2);
  expect(voice.getState()).toMatchObject({ cameraOn: true, notice: null });
  await show('toggleScreen', 3);
  await until(() =>
    expect(voice.getState().notice?.text).toBe('Others see your screen once Quorvel has reconnected.'),
  );
});

test('an unmuting that the server has failed at is told again, so that the others hear one', async () => {
  await theo.hub.invoke('JoinVoice', fire);
  const muted = theo.next('VoiceStateChanged');
  voice.getState().toggleMute();
  expect(await muted).toMatchObject({ userId: maya, muted: true });
  let failures = 0;
  failAt((await import('#core/hub/chatHub.ts')).getHub(), name => name === 'VoiceState' && failures++ < 1);
  const unmuted = theo.next('VoiceStateChanged');
  voice.getState().toggleMute();
  expect(await unmuted).toMatchObject({ userId: maya, muted: false });
});

test('accepting a call, losing the line and hanging up leaves nobody waiting', async () => {
  const { useCall, stop } = await theoCalls();
  const answered = theo.next('CallAccepted');
  line.delayBy(() => 300);
  void useCall.getState().acceptIncoming();
  await until(() => expect(asked).toHaveLength(2));
  asked[1]?.allow();
  await answered;
  line.cut();
  line.delayBy(() => 0);
  await useCall.getState().endCall();
  const ended = theo.next('CallEnded');
  line.mend();
  await ended;
  stop();
});

/** Theo calls Maya, whose phone rings. */
async function theoCalls() {
  const { useCall } = await import('./call.ts');
  const stop = useCall.getState().start();
  const conversation: string = (await theo.ask('POST', '/api/dms', { userId: maya })).body.id;
  await theo.hub.invoke('StartCall', conversation, false);
  await until(() => expect(useCall.getState().status).toBe('incoming'));
  return { useCall, stop, conversation };
}

/** Theo has called Maya, and she is in the call. What would happen after its three minutes alone, the test does. */
async function aloneInCall() {
  const due: (() => void)[] = [];
  const begin = globalThis.setTimeout;
  vi.stubGlobal('setTimeout', (run: () => void, ms = 0, ...args: unknown[]) =>
    ms === 180_000 ? due.push(run) : begin(run, ms, ...args),
  );
  const { useCall, stop, conversation } = await theoCalls();
  onTestFinished(stop);
  const accepting = useCall.getState().acceptIncoming();
  await until(() => expect(asked).toHaveLength(2));
  asked[1]?.allow();
  await accepting;
  return { due, conversation, call: useCall.getState };
}

test('who accepts a call that the other one never enters is out of it after three minutes', async () => {
  const { due, call } = await aloneInCall();
  due.pop()?.();
  await until(() =>
    expect(call()).toMatchObject({ status: 'idle', endNotice: { text: 'Call with theo ended' } }),
  );
  expect(asked[1]?.track.readyState).toBe('ended');
});

test('who was left alone in a call is out of it after three minutes, unless the other one may be back', async () => {
  const { due, conversation, call } = await aloneInCall();
  const { getHub } = await import('#core/hub/chatHub.ts');
  /** They have passed, and whatever follows from that has happened. */
  const passes = async () => {
    due.splice(0).at(-1)?.();
    await getHub()
      .invoke('GetActiveCall')
      .catch(() => undefined);
    await new Promise(resolve => setTimeout(resolve));
  };
  await theo.hub.invoke('JoinCall', conversation);
  await until(() => expect(call().peerSeen).toBe(true));
  await passes();
  expect(call()).toMatchObject({ status: 'active', otherLeft: false });

  await theo.hub.invoke('LeaveCall', conversation);
  await until(() => expect(call().otherLeft).toBe(true));
  await inGap(passes);
  expect(call().status).toBe('active');
  const ended = theo.next('CallEnded');
  await passes();
  await ended;
  expect(call()).toMatchObject({ status: 'idle', endNotice: { text: 'Call with theo ended' } });
});

test('behind the settings, a film in full screen or another program, one reads who has left the call, and who hears one again without having rung', async () => {
  const { conversation, call } = await aloneInCall();
  const { closeDialog, openDialog } = await import('#core/navigation/screens.ts');
  const comesAndGoes = async (...texts: readonly (string | null)[]) => {
    for (const [index, text] of texts.entries()) {
      await theo.hub.invoke(index % 2 === 0 ? 'JoinCall' : 'LeaveCall', conversation);
      await until(() => expect(call()).toMatchObject({ otherLeft: index % 2 === 1, peerSeen: true }));
      expect(call().endNotice?.text ?? null).toBe(text);
    }
  };
  // The call's own screen says so.
  await comesAndGoes(null, null);
  const show = vi.fn();
  vi.stubGlobal('quorvel', { notifications: { show } });
  onTestFinished(() => void vi.unstubAllGlobals());
  window.dispatchEvent(new Event('blur'));
  await comesAndGoes(null, null);
  expect(show.mock.calls.map(([{ title }]) => title)).toEqual([
    'You are in a call with theo',
    'theo left the call',
  ]);
  openDialog('settings');
  await comesAndGoes('You are in a call with theo', 'theo left the call');
  closeDialog('settings');
  Object.assign(document, { fullscreenElement: document.body });
  onTestFinished(() => void Object.assign(document, { fullscreenElement: null }));
  await comesAndGoes('You are in a call with theo', 'theo left the call');
});

/** Her line is away while that happens. */
async function inGap(happens: () => Promise<unknown> = async () => undefined) {
  const { nextUp } = await import('#core/hub/chatHub.ts');
  line.cut();
  await happens();
  const up = nextUp();
  line.mend();
  await up;
}

test('a phone goes on ringing after a gap, and a call that is declined in the next one does not ring again', async () => {
  const { useCall, stop } = await theoCalls();
  await inGap();
  // By then it would have counted as over.
  await new Promise(resolve => setTimeout(resolve, 3_500));
  expect(useCall.getState()).toMatchObject({ status: 'incoming', endNotice: null });

  const declined = theo.next('CallDeclined');
  const heard: string[] = [];
  await inGap(async () => {
    await useCall.getState().declineIncoming();
    useCall.subscribe(({ status }) => heard.push(status));
  });
  await declined;
  expect(heard).not.toContain('incoming');
  stop();
});

test('a phone that has lost the line rings no longer than any caller waits', async () => {
  changeWaits(ms => (ms === 45_000 ? 500 : ms));
  const { useCall, stop } = await theoCalls();
  line.cut();
  await until(() =>
    expect(useCall.getState()).toMatchObject({
      status: 'idle',
      endNotice: { text: 'Call cancelled: connection interrupted' },
    }),
  );
  line.mend();
  stop();
});

test('a decline that got lost declines no later call', async () => {
  const { useCall, stop, conversation } = await theoCalls();
  await inGap(async () => {
    await useCall.getState().declineIncoming();
    await theo.hub.invoke('CancelCall', conversation);
    await theo.hub.invoke('StartCall', conversation, false);
  });
  await until(() => expect(useCall.getState().status).toBe('incoming'));
  await useCall.getState().declineIncoming();
  stop();
});

test('a decline whose answer got lost silences no call after signing in anew', async () => {
  const { useCall, stop, conversation } = await theoCalls();
  const { startHub, stopHub } = await import('#core/hub/chatHub.ts');
  const declined = theo.next('CallDeclined');
  line.loseAnswers();
  void useCall.getState().declineIncoming();
  await declined;
  stop();
  await stopHub();
  line.mend();
  await theo.hub.invoke('StartCall', conversation, false);
  const stopAgain = useCall.getState().start();
  await startHub();
  await until(() => expect(useCall.getState().status).toBe('incoming'));
  stopAgain();
});

test('a phone stops ringing after a gap in which the caller has given up', async () => {
  const { useCall, stop, conversation } = await theoCalls();
  await inGap(() => theo.hub.invoke('CancelCall', conversation));
  await until(() =>
    expect(useCall.getState()).toMatchObject({
      status: 'idle',
      endNotice: { text: 'Call cancelled: connection interrupted' },
    }),
  );
  stop();
});

test('a call that rang before a long sleep does not ring after it', async () => {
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

test('a call that is accepted on a broken line begins once that is back', async () => {
  const { useCall, stop } = await theoCalls();
  const accepting = useCall.getState().acceptIncoming();
  await until(() => expect(asked).toHaveLength(2));
  line.cut();
  asked[1]?.allow();
  await until(() => expect(useCall.getState().status).toBe('active'));
  const answered = theo.next('CallAccepted');
  line.mend();
  await Promise.all([answered, accepting]);
  expect(useCall.getState()).toMatchObject({ status: 'active', connecting: false });
  stop();
});

test('a call under way stays connected when the answer to an earlier try to accept it arrives late', async () => {
  const { getHub } = await import('#core/hub/chatHub.ts');
  const { useCall, stop } = await theoCalls();
  const { setTimeout: begin } = globalThis;
  let answerLate: () => void = () => undefined;
  let tries = 0;
  failAt(
    getHub(),
    method => method === 'AcceptCall' && ++tries === 1,
    () => {
      // The page waits half a minute for this answer, and this test does not.
      changeWaits(ms => (ms === 30_000 ? 0 : ms));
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

test('a call that is accepted on a broken line and hung up again rings no more, neither here nor for the caller', async () => {
  const { useCall, stop } = await theoCalls();
  const declined = theo.next('CallDeclined');
  const heard: string[] = [];
  await inGap(async () => {
    void useCall.getState().acceptIncoming();
    await until(() => expect(asked).toHaveLength(2));
    asked[1]?.allow();
    await until(() => expect(useCall.getState().status).toBe('active'));
    await useCall.getState().endCall();
    useCall.subscribe(({ status }) => heard.push(status));
  });
  await declined;
  expect(heard).not.toContain('incoming');
  stop();
});

test.each<{
  open: string;
  begin(): Promise<unknown>;
  /** What tells Theo that her line is broken. */
  noticed?: 'CallPeerLeft' | 'CallEnded';
  end?(conversation: string): Promise<unknown>;
}>([
  {
    open: 'talks',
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
    open: 'is called',
    begin: theoCalls,
    end: (id: string) => theo.hub.invoke('CancelCall', id),
  },
  {
    open: 'calls',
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
  'whoever $open as the line breaks hears the next call ring once it is back',
  async ({ begin, noticed, end }) => {
    const { useCall } = await import('./call.ts');
    const { api } = await import('#core/requests/api.ts');
    const stop = useCall.getState().start();
    const sam = await inviteFriend(server, 'sam', (await api.createInvite()).code);
    const { code } = (await theo.ask('POST', `/api/servers/${porch}/invites`)).body;
    await sam.ask('POST', '/api/servers/join', { code });
    const withSam = (await api.openDm(sam.id)).id;
    await begin();
    const before = useCall.getState().conversationId ?? '';
    const isNoticed = noticed && theo.next(noticed);
    await inGap(async () => {
      await isNoticed;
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

test('a caller who loses the line as the other one accepts leaves nobody waiting', async () => {
  const { useCall } = await import('./call.ts');
  const stop = useCall.getState().start();
  const { id, user } = await (await import('#core/requests/api.ts')).api.openDm(theo.id);
  const ringing = theo.next('IncomingCall');
  const calling = useCall.getState().startCall(id, user, false);
  await until(() => expect(asked).toHaveLength(2));
  asked[1]?.allow();
  await Promise.all([ringing, calling]);
  line.hang();
  await theo.hub.invoke('AcceptCall', id);
  await theo.hub.invoke('JoinCall', id);
  line.cut();
  const ended = theo.next('CallEnded');
  line.mend();
  await ended;
  expect(useCall.getState().status).toBe('idle');
  stop();
});

test('whoever accepts a call as the line breaks hears the same friend call again', async () => {
  const { getHub } = await import('#core/hub/chatHub.ts');
  const { useCall, stop, conversation } = await theoCalls();
  let isLost = true;
  failAt(getHub(), method => isLost && method === 'JoinCall');
  const accepting = useCall.getState().acceptIncoming();
  await until(() => expect(asked).toHaveLength(2));
  asked[1]?.allow();
  await until(() => expect(useCall.getState().connecting).toBe(true));
  await inGap(async () => {
    await theo.hub.invoke('LeaveCall', conversation);
    await theo.hub.invoke('StartCall', conversation, false);
    isLost = false;
  });
  await accepting;
  await until(() => expect(useCall.getState().status).toBe('incoming'));
  stop();
});

test('a call goes on after a second break that swallows the answer to coming back', async () => {
  const { useCall, stop } = await theoCalls();
  const accepting = useCall.getState().acceptIncoming();
  await until(() => expect(asked).toHaveLength(2));
  asked[1]?.allow();
  await accepting;

  const isBack = () => theo.next('ActiveCallChanged');
  line.cut();
  line.delayBy(() => 300);
  const first = isBack();
  line.mend();
  await first;
  line.cut();
  line.delayBy(() => 0);
  const second = isBack();
  line.mend();
  await second;
  await (await import('#core/hub/chatHub.ts')).getHub().invoke('GetActiveCall');
  expect(useCall.getState()).toMatchObject({ status: 'active', endNotice: null });
  await useCall.getState().endCall();
  stop();
});
