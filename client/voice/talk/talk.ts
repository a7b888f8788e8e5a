import type { SignalPayload } from '#contract/voice/calls.ts';
import { ignoreFailure } from '#core/async.ts';
import { checkConnection, getHub } from '#core/hub/chatHub.ts';
import { isNativeAndroid } from '#core/platform/platform.ts';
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

/**
 * One direct call, or one visit to a voice channel, from start to end: the microphone, the links to others and everything
 * that goes over them. Created again for each, so that nothing from the last one can affect the next.
 */
export type Talk = ReturnType<typeof createTalk>;

export default function createTalk(store: TalkStore, rules: TalkRules, myConnectionId: () => string) {
  let isOver = false;
  let microphone: Promise<MediaStream> | null = null;
  let iceServers: Promise<unknown> | null = null;
  let pipeline: MicPipeline | null = null;
  /** True if another microphone was chosen, for example while the call was still ringing. */
  let hasNewMicrophone = false;

  function send(connectionId: string, payload: SignalPayload) {
    void ignoreFailure(rules.sendSignal(connectionId, payload), 'the link is repaired later');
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
      // Links are repaired through the server. Its connection may have failed for the same reason, and still look alive.
      const hasFailed = link === 'reconnecting' && peer.link !== link;
      if (hasFailed && getHub().state === 'Connected') void checkConnection();
    },
    onGiveUp(connectionId) {
      // No link can be repaired without the server, so keep trying until it's back.
      if (rules.onGiveUp && getHub().state === 'Connected') rules.onGiveUp();
      else replaceLink(connectionId);
    },
    onRebuilt: connectionId => media.forgetStreams(connectionId),
    onTrack: (connectionId, track, stream) => media.add(connectionId, track, stream),
  });
  const media = createRemoteMedia(store, rules);
  const ownMedia = createOwnMedia({ store, rules, mesh, isOver: () => isOver });
  const peers = createPeers({ store, rules, mesh, media, send, introduce });

  function replaceLink(connectionId: string) {
    media.forgetStreams(connectionId);
    mesh.remove(connectionId);
    if (store.getState().peers[connectionId]) mesh.add(connectionId);
  }

  function sendState() {
    const { muted, deafened, speaking } = store.getState();
    void ignoreFailure(rules.sendState(muted, deafened, speaking), 'the next connection sends it again');
  }

  /** Sends what someone who joins doesn't know about the user, and what was turned off while they were offline. */
  function introduce() {
    sendState();
    ownMedia.sendVideoKinds();
  }

  function handleSpeaking(speaking: boolean) {
    store.setState({ speaking });
    sendState();
  }

  function applyMuteState() {
    pipeline?.setMuted(store.getState().muted);
    media.apply();
    sendState();
  }
  const unsubscribe = store.subscribe((now, before) => {
    if (now.muted !== before.muted || now.deafened !== before.deafened) applyMuteState();
  });

  async function restoreMicrophone() {
    if (pipeline && !(await pipeline.reacquire()) && !isOver)
      console.warn(`[${rules.tag}] Could not restore microphone after wake`);
  }

  /** Closes the microphone, even if it is still opening. */
  async function releaseMicrophone() {
    const stream = await microphone;
    if (stream) closeMicrophone(stream);
  }

  async function keepAwake(active: boolean) {
    try {
      await setCallKeepAlive(rules.talkKind, active);
    } catch (error) {
      console.warn(`[${rules.tag}] Could not ${active ? 'start' : 'stop'} Android call service`, error);
      if (active && !isOver) rules.notify(rules.noKeepAliveText);
    }
  }

  return {
    /** Check this after every `await`, because the talk may have ended in the meantime. */
    get isOver() {
      return isOver;
    },
    mesh,
    media,
    ownMedia,
    peers,

    /** Opens the microphone. The browser may ask the user first. Rejects with an error message for them. */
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

    /** Connects to the others. From now on, they can hear the user, and the user can hear them. */
    async open(): Promise<void> {
      const [stream] = await Promise.all([microphone, iceServers]);
      if (isOver || !stream) return;
      pipeline = createMicPipeline(stream, {
        threshold: () => useSettings.getState().micGateThreshold,
        onTrack: (track, sent) => mesh.setTrack('mic', track, sent),
        onSpeaking: handleSpeaking,
        onLost(text, isMissing) {
          // Mutes the user, so that unmuting looks for a microphone again.
          if (isMissing) store.setState({ muted: true });
          rules.notify(text);
        },
      });
      pipeline.setMuted(store.getState().muted);
      mesh.open();
      mesh.setTrack('mic', pipeline.track, pipeline.stream);
      if (hasNewMicrophone) void pipeline.reacquire();
    },

    /**
     * Sends everything that others may not know after the user joins or reconnects, including what was
     * turned off while offline.
     */
    announce() {
      introduce();
      ownMedia.sendSharing();
    },

    /** Call this when the device may have been asleep. */
    wake() {
      mesh.wake();
      // Android may have taken the microphone away.
      if (isNativeAndroid) void restoreMicrophone();
    },

    async reacquireMicrophone() {
      hasNewMicrophone = true;
      await pipeline?.reacquire();
    },

    close() {
      if (isOver) return;
      isOver = true;
      unsubscribe();
      void keepAwake(false);
      peers.close();
      mesh.close();
      media.close();
      ownMedia.close();
      pipeline?.close();
      void ignoreFailure(releaseMicrophone(), 'it was never opened');
    },
  };
}
