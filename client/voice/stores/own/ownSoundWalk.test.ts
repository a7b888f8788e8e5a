// @vitest-environment happy-dom
import { setTimeout as wait } from 'node:timers/promises';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { DirectConversation } from '#contract/chat/direct.ts';
import type { PeerAudioState } from '#contract/voice/calls.ts';
import { together } from '#core/listeners.ts';
import { type BadLine, badLine } from '#core/testing/badLine.ts';
import { failAt } from '#core/testing/hubEvents.ts';
import { changeWaits, closePage } from '#core/testing/page.ts';
import { renderHook } from '#core/testing/renderHook.ts';
import { SEEDS, walk } from '#core/testing/walk.ts';
import { seededRandom } from '#rules/tablegames/seededRandom.ts';
import { type LocalServer, startLocalServer } from '../../../../localserver/server.ts';
import { type Person, signIn } from '../../../../localserver/testPerson.ts';
import { type GuestPage, openGuestPage } from '../../testing/guestPage.ts';

/** Maya's page at the far end of a bad line, her phone, and Theo, who hears what others are told. */
let server: LocalServer;
let line: BadLine;
let { theo, maya, porch, asked, voice } = {} as GuestPage;
let phone: Person;
let convo: DirectConversation;
let channels: readonly string[];
let hub: typeof import('#core/hub/chatHub.ts');
let calls: typeof import('../call.ts')['useCall'];
let sound: typeof import('./ownSound.ts');
let stop: () => void;

/** The server fails at ending talks, while all else is alive. */
let isFailing = false;
const ENDS: readonly string[] = ['LeaveVoice', 'LeaveCall', 'CancelCall', 'DeclineCall'];

/** What the workspace begins when somebody comes in, and ends when they are led out. */
async function enterWorkspace() {
  failAt(hub.getHub(), method => isFailing && ENDS.includes(method));
  const { useVoicePresence } = await import('#core/people/voicePresence.ts');
  const { startVoice } = await import('../startVoice.ts');
  const { useServerLists } = await import('#core/servers/serverLists.ts');
  stop = together([useVoicePresence.getState().start(), useServerLists.getState().start(), startVoice()]);
}

beforeEach(async () => {
  server = await startLocalServer();
  line = await badLine(server);
  const page = await openGuestPage(server, line);
  ({ theo, maya, porch, asked, voice } = page);
  channels = [page.fire, await page.addChannel('Sofa')];
  phone = await signIn(server, 'maya', 'porch-light');
  hub = await import('#core/hub/chatHub.ts');
  ({ useCall: calls } = await import('../call.ts'));
  sound = await import('./ownSound.ts');
  const { api } = await import('#core/requests/api.ts');
  convo = await api.openDm(theo.id);
  await enterWorkspace();
});
afterEach(async () => {
  stop();
  await closePage(server);
  await line.close();
});

/** Whether Theo's phone rings, and whether he is ringing Maya. */
let isTheoRung = false;
let isTheoRinging = false;
function watchTheosPhone() {
  const become = (isRung: boolean) => () => {
    isTheoRung = isRung;
    isTheoRinging = false;
  };
  become(false)();
  theo.hub.on('IncomingCall', become(true));
  theo.hub.on('CallEnded', become(false));
  // Somebody has answered, or he called back in the same instant.
  theo.hub.on('CallAccepted', become(false));
}
async function theoRings() {
  let isRinging = true;
  const hearNo = () => {
    isRinging = isTheoRinging;
  };
  theo.hub.on('CallBusy', hearNo);
  theo.hub.on('CallAccepted', hearNo);
  await theo.hub.invoke('StartCall', convo.id, false);
  isTheoRinging = isRinging;
  theo.hub.off('CallBusy', hearNo);
  theo.hub.off('CallAccepted', hearNo);
}
async function theoAccepts() {
  await theo.hub.invoke('AcceptCall', convo.id);
  isTheoRung = false;
}

const nothing = () => undefined;

type Sound = { readonly muted: boolean; readonly deafened: boolean };

/**
 * Notes what happens without a press: a microphone that opens, in a talk or at its beginning, and a call that ends without
 * a word.
 */
function watchPage() {
  const faults: string[] = [];
  const unasked = new Set<string>();
  let isPressing = false;
  let shown = sound.ownSound();
  /** Taken over from elsewhere and still opening: that it is muted is no choice of hers, and another talk begins without. */
  const isMutedUnseen = () =>
    (unasked.has('the channel') && voice.getState().connecting) ||
    (unasked.has('the call') && calls.getState().connecting);
  function look(talk: string, id: string | null, idBefore: string | null, now: Sound, before: Sound) {
    // How the next talk will sound is set before it begins.
    if (id === null && idBefore === null) return;
    const wasMuted = idBefore === null ? shown.muted && !isMutedUnseen() : before.muted;
    // A talk that was muted without a press may end before it has begun. Then so does the muting.
    if (id !== null && !wasMuted && now.muted && !isPressing) unasked.add(talk);
    if (id !== null && wasMuted && !now.muted && !isPressing && !unasked.delete(talk)) faults.push(talk);
    shown = sound.ownSound();
  }
  const callId = ({ status, conversationId }: ReturnType<typeof calls.getState>) =>
    status === 'active' ? conversationId : null;
  voice.subscribe((now, before) => look('the channel', now.channelId, before.channelId, now, before));
  calls.subscribe((now, before) => look('the call', callId(now), callId(before), now, before));
  calls.subscribe(({ status }, before) => {
    if (before.status !== 'outgoing' || status !== 'idle' || isPressing) return;
    // The word follows at once.
    queueMicrotask(() => calls.getState().endNotice === null && faults.push('a call that ended'));
  });
  const press = (button: () => unknown) => () => {
    isPressing = true;
    unasked.clear();
    const pressed = button();
    isPressing = false;
    shown = sound.ownSound();
    return pressed;
  };
  return { faults, press };
}

/** What somebody who comes into the talk now is told of this page. Undefined when it is not there. */
async function toldIn(
  event: 'VoiceStateChanged' | 'CallStateChanged',
  participants: 'VoiceParticipants' | 'CallParticipants',
  join: () => Promise<unknown>,
): Promise<Sound | undefined> {
  const own = hub.getHub().connectionId;
  let told: Sound | undefined;
  const hearState = ({ connectionId, muted, deafened }: PeerAudioState) => {
    if (connectionId === own) told = { muted, deafened };
  };
  const hearParticipants = (talk: { participants: readonly { connectionId: string }[] }) => {
    if (talk.participants.some(({ connectionId }) => connectionId === own)) told = sound.SOUND_ON;
  };
  theo.hub.on(event, hearState);
  theo.hub.on(participants, hearParticipants);
  await join();
  theo.hub.off(event, hearState);
  theo.hub.off(participants, hearParticipants);
  return told;
}

/** The microphones are as the buttons show, and so is what others are told. */
async function lookAround() {
  const channel = voice.getState();
  const call = calls.getState();
  expect({ channel: channel.connecting, call: call.connecting }).toEqual({ channel: false, call: false });
  const soundOf = ({ muted, deafened }: Sound) => ({ muted, deafened });
  const isInCall = call.status === 'active';
  const talks = [...(channel.channelId === null ? [] : [channel]), ...(isInCall ? [call] : [])];
  const isOff = (what: keyof Sound) => talks.every(talk => talk[what]);
  // While it rings, the call may have a sound of its own.
  if (talks[0] && (isInCall || call.status === 'idle'))
    expect(sound.ownSound()).toEqual({ muted: isOff('muted'), deafened: isOff('deafened') });
  const unmuted = talks.filter(({ muted }) => !muted).length;
  const live = asked.filter(({ track }) => track.readyState === 'live');
  const open = live.filter(({ track }) => track.enabled).length;
  // Nobody is connected yet to whom one calls, so a microphone that was pulled out is not missed either.
  const isCalling = call.status === 'outgoing';
  expect([unmuted, unmuted + Number(isCalling)]).toContain(open);
  // A muted talk may have none.
  expect(live.length - open).toBeLessThanOrEqual(talks.length - unmuted);
  expect({ isTheoRung }).toEqual({ isTheoRung: isCalling });
  // The other way round, a call of hers that was long on its way may have answered his before her phone rings.
  if (isTheoRinging) expect(call.status).toBe('incoming');

  for (const id of channels) {
    const told = await toldIn('VoiceStateChanged', 'VoiceParticipants', () =>
      theo.hub.invoke('JoinVoice', id),
    );
    await theo.hub.invoke('LeaveVoice', id);
    expect({ id, told }).toEqual({ id, told: channel.channelId === id ? soundOf(channel) : undefined });
  }
  const told = await toldIn('CallStateChanged', 'CallParticipants', () =>
    theo.hub.invoke('JoinCall', convo.id),
  );
  await theo.hub.invoke('LeaveCall', convo.id);
  expect({ call: told }).toEqual({ call: isInCall ? soundOf(call) : undefined });
}

test.each(SEEDS)(
  'whatever happens, a microphone opens only by a press, and the buttons, the tracks and the others agree (%i)',
  async seed => {
    const late = seededRandom(-seed);
    const mend = () => {
      isFailing = false;
      line.delayBy(() => late() * 30);
      line.mend();
      // After a long time without the server, the next try would come late.
      window.dispatchEvent(new Event('online'));
    };
    mend();
    // As if the line were so much slower. The hub's client, which waits longest, keeps time with the server.
    changeWaits(ms => (ms > 10_000 ? ms : ms / 20));
    const { mediaDevices } = navigator;
    const ask = mediaDevices.getUserMedia;
    mediaDevices.getUserMedia = wishes => {
      const opened = ask(wishes);
      const device = asked.at(-1);
      // Whom the browser refuses never had it.
      if (late() < 0.1) device?.track.stop();
      const answer = device?.track.readyState === 'live' ? device.allow : device?.refuse;
      void wait(late() * 60).then(() => answer?.());
      return opened;
    };
    const pullOut = () => asked.findLast(({ track }) => track.readyState === 'live')?.track.unplug();
    const { faults, press } = watchPage();
    watchTheosPhone();
    let isOut = false;
    const { useTalkKeys } = await import('../../controls/useTalkKeys.ts');
    const { addLayer } = await import('#ui/layers/layerStack.ts');
    const keys = renderHook(() => useTalkKeys('voice'));
    const join = (channelId = '') => voice.getState().join({ channelId, serverId: porch });
    const timeOut = (minutes: number) =>
      theo.ask('PUT', `/api/servers/${porch}/moderation/members/${maya}/timeout`, { minutes });
    await walk({
      seed,
      rests: 2,
      stepsToRest: 12,
      steps: {
        mute: press(() => sound.toggleOwnSound('muted')),
        deafen: press(() => sound.toggleOwnSound('deafened')),
        'mute one of two talks': press(() => {
          if (calls.getState().status === 'active') calls.getState().toggleMute();
          else if (voice.getState().channelId) voice.getState().toggleMute();
        }),
        'mute the channel alone, if a call rings': press(() => {
          const isRinging = ['incoming', 'outgoing'].includes(calls.getState().status);
          const { channelId, muted } = voice.getState();
          if (isRinging && channelId !== null && !muted) sound.muteBeforeCall();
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
        'take the call here': () => calls.getState().transferHere(),
        'Theo calls': theoRings,
        'the phone takes the channel': () => phone.hub.invoke('JoinVoice', channels[0] ?? ''),
        'the phone takes the call': () => phone.hub.invoke('JoinCall', convo.id),
        'the headset is pulled out': pullOut,
        'the headset is pulled out while it rings': async () => {
          await calls.getState().startCall(convo.id, convo.user, false);
          pullOut();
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
          // By now the browser has answered every request for a microphone.
          await wait(100);
          if (asked.some(({ track }) => track.readyState === 'live')) faults.push('nobody');
          await enterWorkspace();
          isOut = false;
          await hub.startHub();
        },
        'a time-out silences her': () => timeOut(10),
        'the time-out ends': () => timeOut(0),
        'the line breaks': line.cut,
        'the line hangs': line.hang,
        'answers are lost': line.loseAnswers,
        'the server fails': () => {
          isFailing = true;
        },
        'the line is slow': () => line.delayBy(() => late() * 300),
        'the line is back': mend,
      },
      mend,
      async check() {
        await hub.startHub();
        await vi.waitFor(lookAround, { timeout: 15_000, interval: 100 });
        expect(faults).toEqual([]);
      },
    });
    keys.unmount();
  },
  60_000,
);
