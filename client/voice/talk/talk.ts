import type { SignalPayload } from '#contract/voice/calls.ts';
import { ignoreFailure } from '#core/async.ts';
import { getHub } from '#core/hub/chatHub.ts';
import { answered } from '#core/hub/supervision.ts';
import { useSettings } from '#core/settings/settings.ts';
import { setCallKeepAlive } from '../capture/keepAlive.ts';
import { fetchIceServers } from '../mesh/iceServers.ts';
import { createPeerMesh } from '../mesh/peerMesh.ts';
import { tuneSender } from '../mesh/senderTuning.ts';
import type { MicPipeline } from '../microphone/micPipeline.ts';
import { createMicPipeline } from '../microphone/micPipeline.ts';
import { closeMicrophone, micErrorText, openMicrophone } from '../microphone/openMicrophone.ts';
import { createOwnMedia } from './ownMedia.ts';
import { createPeers, isBotConnection } from './peers.ts';
import { createRemoteMedia } from './remoteMedia.ts';
import type { TalkRules, TalkStore } from './rules.ts';
import { telling } from './telling.ts';

/**
 * One direct call, or one stay in a voice channel, from the first touch to its end: the microphone, the links to the
 * others and all that goes over them. It is made anew for each, so that nothing of the last one can reach the next.
 */
export type Talk = ReturnType<typeof createTalk>;

const isOffer = (payload: SignalPayload) => 'description' in payload && payload.description.type === 'offer';

export default function createTalk(store: TalkStore, rules: TalkRules, myConnectionId: () => string) {
  let isOver = false;
  let microphone: Promise<MediaStream> | null = null;
  let iceServers: Promise<unknown> | null = null;
  let pipeline: MicPipeline | null = null;
  /** Another microphone was chosen while the talk only rang. */
  let isOtherWanted = false;
  /** What the server did not get while its connection was lost, in order. */
  let unsent: { readonly connectionId: string; readonly payload: SignalPayload }[] = [];
  /** The server passes nothing on for a connection that it has not yet taken into the talk. */
  let isUnknown = false;

  function keep(connectionId: string, payload: SignalPayload) {
    // Whatever was said before concerns a connection that is no more.
    if ('reset' in payload) unsent = unsent.filter(signal => signal.connectionId !== connectionId);
    // An offer says all that the last one said.
    if (isOffer(payload))
      unsent = unsent.filter(signal => signal.connectionId !== connectionId || !isOffer(signal.payload));
    unsent.push({ connectionId, payload });
  }

  function send(connectionId: string, payload: SignalPayload) {
    if (isUnknown) keep(connectionId, payload);
    else rules.sendSignal(connectionId, payload).catch(() => keep(connectionId, payload));
  }

  const mesh = createPeerMesh({
    tag: rules.tag,
    myId: myConnectionId,
    send,
    tune: tuneSender,
    passive: isBotConnection,
    onLink(connectionId, link, bars) {
      const { peers } = store.getState();
      const peer = peers[connectionId];
      if (!peer) return;
      store.setState({ peers: { ...peers, [connectionId]: { ...peer, link, bars } } });
      if (link === 'reconnecting' && peer.link !== link) doubtHub();
    },
    onGiveUp(connectionId) {
      // Without the server no link can be repaired. It goes on trying, and so does this.
      if (rules.onGiveUp && getHub().state === 'Connected') rules.onGiveUp();
      else replaceLink(connectionId);
    },
    onRebuilt: connectionId => media.forgetStreams(connectionId),
    onTrack: (connectionId, track, stream) => media.add(connectionId, track, stream),
  });
  const media = createRemoteMedia(store, rules);
  const own = createOwnMedia({ store, rules, mesh, isOver: () => isOver });
  const peers = createPeers({ store, rules, mesh, media, send, tellKinds: own.tellKinds });

  /** Links are repaired through the server. Its connection may have died of the same, and not know yet. */
  function doubtHub() {
    void ignoreFailure(answered(getHub().invoke('GetActiveCall')), 'then it is being built up again');
  }

  function replaceLink(connectionId: string) {
    media.forgetStreams(connectionId);
    mesh.remove(connectionId);
    if (store.getState().peers[connectionId]) mesh.add(connectionId);
  }

  const sayState = telling(
    () => isOver,
    () => {
      const { muted, deafened, speaking } = store.getState();
      return rules.tellState(muted, deafened, speaking);
    },
  );
  const tellState = () => void ignoreFailure(sayState(), 'the next connection is told anew');

  function hearSpeaking(speaking: boolean) {
    store.setState({ speaking });
    tellState();
  }

  /** The user has muted or deafened themselves, or ended that. */
  function applyOwnAudio() {
    pipeline?.setMuted(store.getState().muted);
    media.apply();
    tellState();
  }
  const stopFollowing = store.subscribe((now, before) => {
    if (now.muted !== before.muted || now.deafened !== before.deafened) applyOwnAudio();
  });

  /** It may still be opening. */
  async function releaseMicrophone() {
    const stream = await microphone;
    if (stream) closeMicrophone(stream);
  }

  async function keepAwake(active: boolean) {
    try {
      await setCallKeepAlive(rules.session, active);
    } catch (error) {
      console.warn(`[${rules.tag}] Could not ${active ? 'start' : 'stop'} Android call service`, error);
      if (active && !isOver) rules.notify(rules.noKeepAliveText);
    }
  }

  return {
    /** Ask after every wait. */
    get isOver() {
      return isOver;
    },
    mesh,
    media,
    own,
    peers,

    /** Opens the microphone, which may ask the user. Fails with a text for them. */
    async prepare(): Promise<void> {
      iceServers = fetchIceServers();
      microphone = openMicrophone();
      try {
        await microphone;
      } catch (error) {
        throw new Error(micErrorText(error), { cause: error });
      }
      if (!isOver) await keepAwake(true);
    },

    /** From now on the others can be heard, and hear the user. */
    async open(): Promise<void> {
      const [stream] = await Promise.all([microphone, iceServers]);
      if (isOver || !stream) return;
      pipeline = createMicPipeline(stream, {
        threshold: () => useSettings.getState().micGateThreshold,
        onTrack: (track, sent) => mesh.setTrack('mic', track, sent),
        onSpeaking: hearSpeaking,
        onLost(text, isMissing) {
          // Unmuting looks for a microphone again.
          if (isMissing) rules.onMicrophoneLost();
          rules.notify(text);
        },
      });
      pipeline.setMuted(store.getState().muted);
      mesh.open();
      mesh.setTrack('mic', pipeline.track, pipeline.stream);
      if (isOtherWanted) void pipeline.reacquire();
    },

    /**
     * Tells the others all that they may not know, after joining and after the connection was lost: what was ended
     * meanwhile, too.
     */
    announce() {
      tellState();
      own.tellKinds();
      own.tellSharing();
    },

    /** The connection to the server is a new one, which is to take the place of the last. */
    pause() {
      isUnknown = true;
    },

    /** The server knows the new connection. Most links have gone on without it. */
    resume() {
      isUnknown = false;
      const lost = unsent;
      unsent = [];
      for (const { connectionId, payload } of lost) if (mesh.has(connectionId)) send(connectionId, payload);
      mesh.wake();
    },

    async reacquireMicrophone() {
      isOtherWanted = true;
      await pipeline?.reacquire();
    },

    close() {
      if (isOver) return;
      isOver = true;
      stopFollowing();
      void keepAwake(false);
      peers.close();
      mesh.close();
      media.close();
      own.close();
      pipeline?.close();
      void ignoreFailure(releaseMicrophone(), 'it was never opened');
    },
  };
}
