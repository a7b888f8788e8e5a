// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { PeerAudioState } from '#contract/talk/calls.ts';
import type { DirectConversation } from '#contract/talk/direct.ts';
import { together } from '#core/listeners.ts';
import { type BadLine, badLine } from '#core/testing/badLine.ts';
import { closePage } from '#core/testing/page.ts';
import { SEEDS, walk } from '#core/testing/walk.ts';
import { seededRandom } from '#rules/tablegames/seededRandom.ts';
import { type LocalServer, startLocalServer } from '../../../localserver/server.ts';
import { type Person, signIn } from '../../../localserver/testPerson.ts';
import { type GuestPage, openGuestPage } from '../testing/guestPage.ts';

/** Maya's page at the far end of a bad line, her phone, and Theo, who hears what others are told. */
let server: LocalServer;
let line: BadLine;
let { theo, asked, voice } = {} as GuestPage;
let phone: Person;
let convo: DirectConversation;
let channels: readonly string[];
let hub: typeof import('#core/hub/chatHub.ts');
let calls: typeof import('./call.ts')['useCall'];
let sound: typeof import('./ownSound.ts');
let stop: () => void;

// The stores are imported here and not at the top of the file, so that they load only once the
// server, the line and the page exist. Each store is then reached through the variables above.
beforeEach(async () => {
  server = await startLocalServer();
  line = await badLine(server);
  const page = await openGuestPage(server, line);
  ({ theo, asked, voice } = page);
  channels = [page.fire, await page.addChannel('Sofa')];
  phone = await signIn(server, 'maya', 'porch-light');
  hub = await import('#core/hub/chatHub.ts');
  ({ useCall: calls } = await import('./call.ts'));
  sound = await import('./ownSound.ts');
  const { api } = await import('#core/requests/api.ts');
  convo = await api.openDm(theo.id);
  const { useVoicePresence } = await import('#core/people/voicePresence.ts');
  const { startVoice } = await import('./startVoice.ts');
  stop = together([useVoicePresence.getState().start(), startVoice()]);
});
afterEach(async () => {
  // Both talks end while the stores are still started. Only then do the stores stop and the page
  // close, and the line goes last.
  await Promise.all([voice.getState().leave(), calls.getState().endCall()]);
  stop();
  await closePage(server);
  await line.close();
});

type Sound = { readonly muted: boolean; readonly deafened: boolean };

/** Notes every microphone that opens without a press, in a talk or at its beginning. */
function watchMicrophone() {
  const faults: string[] = [];
  // True only while a button's handler runs. Subscribers are called synchronously, so an unmute
  // that follows later, after an await, counts as one that nobody pressed for.
  let isPressing = false;
  let shown = sound.ownSound();
  function look(talk: string, id: string | null, idBefore: string | null, now: Sound, before: Sound) {
    // Within the same talk, its own last state counts. A talk that has just begun has none, so
    // what the buttons showed before it counts. If a user who is muted in Fire gets into Sofa and
    // the store says unmuted there, the ids differ, `shown.muted` is true, and the channel is
    // noted as a fault.
    const wasMuted = id === idBefore ? before.muted : shown.muted;
    if (id !== null && wasMuted && !now.muted && !isPressing) faults.push(talk);
    shown = sound.ownSound();
  }
  // A call that is still ringing has no id here. So the change to active looks like the beginning
  // of a talk and is compared with the buttons.
  const callId = ({ status, conversationId }: ReturnType<typeof calls.getState>) =>
    status === 'active' ? conversationId : null;
  voice.subscribe((now, before) => look('the channel', now.channelId, before.channelId, now, before));
  calls.subscribe((now, before) => look('the call', callId(now), callId(before), now, before));
  const press = (button: () => void) => () => {
    isPressing = true;
    button();
    isPressing = false;
    // Read again after the press, so that the next talk is compared with what the press left, even
    // if neither store reported a change.
    shown = sound.ownSound();
  };
  return { faults, press };
}

/** What somebody who comes into the talk now is told of this page. Undefined when it is not there. */
async function toldIn(
  event: 'VoiceStateChanged' | 'CallStateChanged',
  participants: 'VoiceParticipants' | 'CallParticipants',
  join: () => Promise<unknown>,
): Promise<Sound | undefined> {
  // Read on each call, since a broken line may have given this page a new connection.
  const own = hub.getHub().connectionId;
  let told: Sound | undefined;
  const hearState = ({ connectionId, muted, deafened }: PeerAudioState) => {
    if (connectionId === own) told = { muted, deafened };
  };
  const hearParticipants = (talk: { participants: readonly { connectionId: string }[] }) => {
    // The list is only used to see who is there, so this page counts as audible until a state
    // event says otherwise. This relies on the list coming first: it would overwrite a state that
    // was told before it.
    if (talk.participants.some(({ connectionId }) => connectionId === own)) told = sound.SOUND_ON;
  };
  theo.hub.on(event, hearState);
  theo.hub.on(participants, hearParticipants);
  // The handlers are added before joining and removed right after it, so only what arrives until
  // the join is answered counts.
  await join();
  theo.hub.off(event, hearState);
  theo.hub.off(participants, hearParticipants);
  return told;
}

/** The microphones are as the buttons show, and so is what others are told. */
async function lookAround() {
  const channel = voice.getState();
  const call = calls.getState();
  // While something still connects, this throws, and the `waitFor` in the check tries again.
  expect({ channel: channel.connecting, call: call.connecting }).toEqual({ channel: false, call: false });
  const soundOf = ({ muted, deafened }: Sound) => ({ muted, deafened });
  const isInCall = call.status === 'active';
  const talks = [...(channel.channelId === null ? [] : [channel]), ...(isInCall ? [call] : [])];
  // In two talks at once, the channel comes first and has to match the buttons. The call may
  // differ, because one of the steps mutes only one talk.
  if (talks[0]) expect(soundOf(sound.ownSound())).toEqual(soundOf(talks[0]));
  // Nobody is connected yet to whom one calls.
  const open = [...talks.map(({ muted }) => !muted), ...(call.status === 'outgoing' ? [true] : [])];
  const live = asked.filter(({ track }) => track.readyState === 'live').map(({ track }) => track.enabled);
  // Sorted, because microphones may have been opened in another order than the talks are listed.
  // With a muted channel and an open call, both sides are false, true. A track that was left
  // running makes the lists differ in length.
  expect(live.sort()).toEqual(open.sort());

  for (const id of channels) {
    const told = await toldIn('VoiceStateChanged', 'VoiceParticipants', () =>
      theo.hub.invoke('JoinVoice', id),
    );
    // Theo leaves again, so that the next look makes him a newcomer who is told everything anew.
    await theo.hub.invoke('LeaveVoice', id);
    // In the channel where this page is not, Theo must hear nothing of it. The id is only there to
    // name the channel when this fails.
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
    line.delayBy(() => late() * 30);
    const { mediaDevices } = navigator;
    const ask = mediaDevices.getUserMedia;
    mediaDevices.getUserMedia = wishes => {
      const opened = ask(wishes);
      // The fake adds its entry to `asked` before it returns, so the last entry belongs to this
      // request.
      const device = asked.at(-1);
      // Whom the browser refuses never had it.
      if (late() < 0.1) device?.track.stop();
      const answer = device?.track.readyState === 'live' ? device.allow : device?.refuse;
      // The answer comes later, so that other steps can happen while the browser is asking. A draw
      // of 0.5 answers after 30 ms.
      setTimeout(() => answer?.(), late() * 60);
      return opened;
    };
    const { faults, press } = watchMicrophone();
    const join = (channelId = '') => voice.getState().join({ channelId });
    await walk({
      seed,
      rests: 2,
      stepsToRest: 12,
      steps: {
        mute: press(() => sound.toggleOwnSound('muted')),
        deafen: press(() => sound.toggleOwnSound('deafened')),
        'mute one of two talks': press(() => {
          // Goes past `toggleOwnSound` to the store of a single talk, so that a call and a channel
          // can end up with different sound.
          if (calls.getState().status === 'active') calls.getState().toggleMute();
          else if (voice.getState().channelId) voice.getState().toggleMute();
        }),
        'join Fire': () => join(channels[0]),
        'join Sofa': () => join(channels[1]),
        'call Theo': () => calls.getState().startCall(convo.id, convo.user, false),
        'whoever is called answers': () =>
          calls.getState().status === 'incoming'
            ? calls.getState().acceptIncoming()
            : theo.hub.invoke('AcceptCall', convo.id),
        'whoever is called declines': () =>
          calls.getState().status === 'incoming'
            ? calls.getState().declineIncoming()
            : theo.hub.invoke('DeclineCall', convo.id),
        'hang up': () =>
          calls.getState().status === 'active' ? calls.getState().endCall() : voice.getState().leave(),
        'take the call here': () => calls.getState().transferHere(),
        'Theo calls': () => theo.hub.invoke('StartCall', convo.id, false),
        'the phone takes the channel': () => phone.hub.invoke('JoinVoice', channels[0] ?? ''),
        'the phone takes the call': () => phone.hub.invoke('JoinCall', convo.id),
        'the line breaks': line.cut,
        'the line hangs': line.hang,
        'answers are lost': line.loseAnswers,
        'the line is back': line.mend,
      },
      mend: line.mend,
      async check() {
        // The page has to be connected before anything is compared. The look around is then
        // repeated, because delayed events may still be on their way. The faults are not: they add
        // up over the whole walk, so a microphone that was open only for a moment still fails the
        // test.
        await hub.startHub();
        await vi.waitFor(lookAround, { timeout: 15_000, interval: 100 });
        expect(faults).toEqual([]);
      },
    });
  },
  60_000,
);
