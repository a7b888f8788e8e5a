// @vitest-environment happy-dom
import { setTimeout as wait } from 'node:timers/promises';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { DirectConversation } from '#contract/chat/direct.ts';
import type { PeerAudioState } from '#contract/voice/calls.ts';
import { combineStops } from '#core/listeners.ts';
import { createFaultyConnection, type FaultyConnection } from '#core/testing/faultyConnection.ts';
import { failCalls } from '#core/testing/hubEvents.ts';
import { changeTimeouts, closePage } from '#core/testing/page.ts';
import { runRandomWalk, SEEDS } from '#core/testing/randomWalk.ts';
import { renderHook } from '#core/testing/renderHook.ts';
import { seededRandom } from '#rules/tablegames/seededRandom.ts';
import { type LocalServer, startLocalServer } from '../../../../localserver/server.ts';
import { type Person, signIn } from '../../../../localserver/testPerson.ts';
import { NOT_MUTED } from '../../talk/talkState.ts';
import { type GuestPage, openGuestPage } from '../../testing/guestPage.ts';

/** Maya's page, which has a bad connection, her phone, and Theo, who sees what others see. */
let server: LocalServer;
let connection: FaultyConnection;
let { theo, maya, porch, asked, voice } = {} as GuestPage;
let phone: Person;
let convo: DirectConversation;
let channels: readonly string[];
let hub: typeof import('#core/hub/chatHub.ts');
let calls: typeof import('../call.ts')['useCall'];
let sound: typeof import('./muteState.ts');
let stop: () => void;

/** True while the server fails to end talks. Everything else works. */
let isFailing = false;
const ENDS: readonly string[] = ['LeaveVoice', 'LeaveCall', 'CancelCall', 'DeclineCall'];

/** Starts what the workspace starts when someone signs in. `stop` ends it again. */
async function enterWorkspace() {
  failCalls(hub.getHub(), method => isFailing && ENDS.includes(method));
  const { useVoicePresence } = await import('#core/people/voicePresence.ts');
  const { startVoice } = await import('../startVoice.ts');
  const { useServerLists } = await import('#core/servers/serverLists.ts');
  stop = combineStops([useVoicePresence.getState().start(), useServerLists.getState().start(), startVoice()]);
}

beforeEach(async () => {
  server = await startLocalServer();
  connection = await createFaultyConnection(server);
  const page = await openGuestPage(server, connection);
  ({ theo, maya, porch, asked, voice } = page);
  channels = [page.fire, await page.addChannel('Sofa')];
  phone = await signIn(server, 'maya', 'porch-light');
  hub = await import('#core/hub/chatHub.ts');
  ({ useCall: calls } = await import('../call.ts'));
  sound = await import('./muteState.ts');
  const { api } = await import('#core/requests/api.ts');
  convo = await api.openDm(theo.id);
  await enterWorkspace();
});
afterEach(async () => {
  stop();
  await closePage(server);
  await connection.close();
});

/** `isTheoRung`: Maya is calling Theo. `isTheoRinging`: he is calling her. */
let isTheoRung = false;
let isTheoRinging = false;
function followTheosCalls() {
  const become = (isRung: boolean) => () => {
    isTheoRung = isRung;
    isTheoRinging = false;
  };
  become(false)();
  theo.hub.on('IncomingCall', become(true));
  theo.hub.on('CallEnded', become(false));
  // Someone has answered, or he called back at the same moment.
  theo.hub.on('CallAccepted', become(false));
}
async function theoRings() {
  let isRinging = true;
  const handleRefusal = () => {
    isRinging = isTheoRinging;
  };
  theo.hub.on('CallBusy', handleRefusal);
  theo.hub.on('CallAccepted', handleRefusal);
  await theo.hub.invoke('StartCall', convo.id, false);
  isTheoRinging = isRinging;
  theo.hub.off('CallBusy', handleRefusal);
  theo.hub.off('CallAccepted', handleRefusal);
}
async function theoAccepts() {
  await theo.hub.invoke('AcceptCall', convo.id);
  isTheoRung = false;
}

const nothing = () => undefined;

type Sound = { readonly muted: boolean; readonly deafened: boolean };

/** Records faults: a microphone that opens without a press, and a call that ends without a press or a notice. */
function recordFaults() {
  const faults: string[] = [];
  const unasked = new Set<string>();
  let isPressing = false;
  let shown = sound.getMuteState();
  /**
   * True while a talk taken over from elsewhere is still opening. Maya didn't choose to mute it, so
   * another talk starts unmuted.
   */
  const isMutedUnseen = () =>
    (unasked.has('the channel') && voice.getState().connecting) ||
    (unasked.has('the call') && calls.getState().connecting);
  function check(talk: string, id: string | null, idBefore: string | null, now: Sound, before: Sound) {
    // Ignore changes between two talks, because they are for the next talk.
    if (id === null && idBefore === null) return;
    const wasMuted = idBefore === null ? shown.muted && !isMutedUnseen() : before.muted;
    // A talk that was muted without a press may end before it has started. The user is then unmuted again.
    if (id !== null && !wasMuted && now.muted && !isPressing) unasked.add(talk);
    if (id !== null && wasMuted && !now.muted && !isPressing && !unasked.delete(talk)) faults.push(talk);
    shown = sound.getMuteState();
  }
  const callId = ({ status, conversationId }: ReturnType<typeof calls.getState>) =>
    status === 'active' ? conversationId : null;
  voice.subscribe((now, before) => check('the channel', now.channelId, before.channelId, now, before));
  calls.subscribe((now, before) => check('the call', callId(now), callId(before), now, before));
  calls.subscribe(({ status }, before) => {
    if (before.status !== 'outgoing' || status !== 'idle' || isPressing) return;
    // The notice is set right after the status.
    queueMicrotask(() => calls.getState().endNotice === null && faults.push('a call that ended'));
  });
  const press = (button: () => unknown) => () => {
    isPressing = true;
    unasked.clear();
    const pressed = button();
    isPressing = false;
    shown = sound.getMuteState();
    return pressed;
  };
  return { faults, press };
}

/** Returns the mute state that someone who joins the talk now receives for this page. Undefined if the page isn't in it. */
async function getReceivedState(
  event: 'VoiceStateChanged' | 'CallStateChanged',
  participants: 'VoiceParticipants' | 'CallParticipants',
  join: () => Promise<unknown>,
): Promise<Sound | undefined> {
  const own = hub.getHub().connectionId;
  let received: Sound | undefined;
  const handlePeerState = ({ connectionId, muted, deafened }: PeerAudioState) => {
    if (connectionId === own) received = { muted, deafened };
  };
  const handleParticipants = (talk: { participants: readonly { connectionId: string }[] }) => {
    if (talk.participants.some(({ connectionId }) => connectionId === own)) received = NOT_MUTED;
  };
  theo.hub.on(event, handlePeerState);
  theo.hub.on(participants, handleParticipants);
  await join();
  theo.hub.off(event, handlePeerState);
  theo.hub.off(participants, handleParticipants);
  return received;
}

/** Checks that the microphones, and what others receive, match the buttons. */
async function checkState() {
  const channel = voice.getState();
  const call = calls.getState();
  expect({ channel: channel.connecting, call: call.connecting }).toEqual({ channel: false, call: false });
  const getSoundState = ({ muted, deafened }: Sound) => ({ muted, deafened });
  const isInCall = call.status === 'active';
  const talks = [...(channel.channelId === null ? [] : [channel]), ...(isInCall ? [call] : [])];
  const isOff = (what: keyof Sound) => talks.every(talk => talk[what]);
  // A ringing call may have its own mute state.
  if (talks[0] && (isInCall || call.status === 'idle'))
    expect(sound.getMuteState()).toEqual({ muted: isOff('muted'), deafened: isOff('deafened') });
  const unmuted = talks.filter(({ muted }) => !muted).length;
  const live = asked.filter(({ track }) => track.readyState === 'live');
  const open = live.filter(({ track }) => track.enabled).length;
  // Nobody is connected to an outgoing call yet, so the page doesn't notice if its microphone is unplugged.
  const isCalling = call.status === 'outgoing';
  expect([unmuted, unmuted + Number(isCalling)]).toContain(open);
  // A muted talk may have no microphone.
  expect(live.length - open).toBeLessThanOrEqual(talks.length - unmuted);
  expect({ isTheoRung }).toEqual({ isTheoRung: isCalling });
  // Maya's page may also ring when Theo is no longer calling: if her own call reaches the server late, it accepts
  // his before her page rings.
  if (isTheoRinging) expect(call.status).toBe('incoming');

  for (const id of channels) {
    const received = await getReceivedState('VoiceStateChanged', 'VoiceParticipants', () =>
      theo.hub.invoke('JoinVoice', id),
    );
    await theo.hub.invoke('LeaveVoice', id);
    expect({ id, received }).toEqual({
      id,
      received: channel.channelId === id ? getSoundState(channel) : undefined,
    });
  }
  const received = await getReceivedState('CallStateChanged', 'CallParticipants', () =>
    theo.hub.invoke('JoinCall', convo.id),
  );
  await theo.hub.invoke('LeaveCall', convo.id);
  expect({ call: received }).toEqual({ call: isInCall ? getSoundState(call) : undefined });
}

test.each(SEEDS)(
  'whatever happens, a microphone opens only after a press, and the buttons match the microphones and what others see (%i)',
  async seed => {
    const late = seededRandom(-seed);
    const mend = () => {
      isFailing = false;
      connection.delayBy(() => late() * 30);
      connection.mend();
      // After a long time offline, the next attempt to reconnect would come late, so this triggers it.
      window.dispatchEvent(new Event('online'));
    };
    mend();
    // Shortens the page's timeouts, as if the connection were that much slower. The longest ones belong to the hub client,
    // which has to keep pace with the server.
    changeTimeouts(ms => (ms > 10_000 ? ms : ms / 20));
    const { mediaDevices } = navigator;
    const ask = mediaDevices.getUserMedia;
    mediaDevices.getUserMedia = options => {
      const opened = ask(options);
      const device = asked.at(-1);
      // One request in ten is refused, and the device never opens.
      if (late() < 0.1) device?.track.stop();
      const answer = device?.track.readyState === 'live' ? device.allow : device?.refuse;
      void wait(late() * 60).then(() => answer?.());
      return opened;
    };
    const unplug = () => asked.findLast(({ track }) => track.readyState === 'live')?.track.unplug();
    const { faults, press } = recordFaults();
    followTheosCalls();
    let isOut = false;
    const { useTalkKeys } = await import('../../controls/useTalkKeys.ts');
    const { addLayer } = await import('#ui/layers/layerStack.ts');
    const keys = renderHook(() => useTalkKeys('voice'));
    const join = (channelId = '') => voice.getState().join({ channelId, serverId: porch });
    const timeOut = (minutes: number) =>
      theo.request('PUT', `/api/servers/${porch}/moderation/members/${maya}/timeout`, { minutes });
    await runRandomWalk({
      seed,
      rests: 2,
      stepsToRest: 12,
      steps: {
        mute: press(() => sound.toggleMuteState('muted')),
        deafen: press(() => sound.toggleMuteState('deafened')),
        'mute one of two talks': press(() => {
          if (calls.getState().status === 'active') calls.getState().toggleMute();
          else if (voice.getState().channelId) voice.getState().toggleMute();
        }),
        'mute only the channel, if a call rings': press(() => {
          const isRinging = ['incoming', 'outgoing'].includes(calls.getState().status);
          const { channelId, muted } = voice.getState();
          if (isRinging && channelId !== null && !muted) sound.muteChannelDuringRing();
        }),
        'join Fire': () => join(channels[0]),
        'join Sofa': () => join(channels[1]),
        'call Theo': () => calls.getState().startCall(convo.id, convo.user, false),
        'the callee answers': () =>
          calls.getState().status === 'incoming' ? calls.getState().acceptIncoming() : theoAccepts(),
        'the callee declines': () =>
          calls.getState().status === 'incoming'
            ? calls.getState().declineIncoming()
            : theo.hub.invoke('DeclineCall', convo.id),
        'hang up and call again': press(() => {
          const { status, endCall, cancelOutgoing, startCall } = calls.getState();
          if (status === 'active') void endCall();
          if (status === 'outgoing') void cancelOutgoing();
          return startCall(convo.id, convo.user, false);
        }),
        'hang up': () =>
          calls.getState().status === 'active' ? calls.getState().endCall() : voice.getState().leave(),
        'move the call here': () => calls.getState().transferHere(),
        'Theo calls': theoRings,
        'the phone takes the channel': () => phone.hub.invoke('JoinVoice', channels[0] ?? ''),
        'the phone takes the call': () => phone.hub.invoke('JoinCall', convo.id),
        'the headset is unplugged': unplug,
        'the headset is unplugged while a call rings': async () => {
          await calls.getState().startCall(convo.id, convo.user, false);
          unplug();
          await theoAccepts();
        },
        'type in a dialog': () => {
          const close = addLayer({ panel: document.body, openers: [], onClose: nothing, onKey: nothing });
          for (const key of ['m', 'v']) window.dispatchEvent(new KeyboardEvent('keydown', { key }));
          close();
        },
        'sign out and in': async () => {
          if (isOut) return;
          isOut = true;
          press(stop)();
          await hub.stopHub();
          // Wait until the browser has answered every request for a microphone.
          await wait(100);
          if (asked.some(({ track }) => track.readyState === 'live')) faults.push('nobody');
          await enterWorkspace();
          isOut = false;
          await hub.startHub();
        },
        'a timeout mutes her': () => timeOut(10),
        'the timeout ends': () => timeOut(0),
        'the connection drops': connection.cut,
        'the connection stalls': connection.hang,
        'answers are lost': connection.loseAnswers,
        'the server fails': () => {
          isFailing = true;
        },
        'the connection is slow': () => connection.delayBy(() => late() * 300),
        'the connection is back': mend,
      },
      mend,
      async check() {
        await hub.startHub();
        await vi.waitFor(checkState, { interval: 100 });
        expect(faults).toEqual([]);
      },
    });
    keys.unmount();
  },
  60_000,
);
