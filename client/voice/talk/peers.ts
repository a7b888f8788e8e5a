import type {
  JoinedPeer,
  LeftPeer,
  Participant,
  PeerAudioState,
  SignalEnvelope,
  SignalPayload,
} from '#contract/voice/calls.ts';
import { createIdleTimers } from '#core/async.ts';
import { getHub } from '#core/hub/chatHub.ts';
import { sounds } from '#core/sounds/sounds.ts';
import { isLinked } from '../linkStates.ts';
import type { PeerMesh } from '../mesh/meshTypes.ts';
import type { createRemoteMedia } from './remoteMedia.ts';
import type { TalkRules, TalkStore } from './rules.ts';
import type { ByPeer } from './talkState.ts';

/** How long a lost connection may take to come back under another id. */
const MAX_RETURN_MS = 18_000;
/**
 * How long a call continues without the other person after `MAX_RETURN_MS`. Outages of a minute and a half recover by
 * themselves, but nobody waits much longer.
 */
const MISSED_FOR_MS = 80_000;
/** The newcomer sends the first offer. This side only sends one if nothing has arrived after this time. */
const NEWCOMER_FIRST_MS = 2_000;

/**
 * True for music bots. They take part like people, but join and leave without a sound and create their links themselves.
 */
export const isBotConnection = (connectionId: string): boolean => connectionId.startsWith('bot:');

/** Returns the map with one key renamed, in the same order. */
const renameKey = <Value>(map: ByPeer<Value>, oldId: string, newId: string): ByPeer<Value> =>
  oldId in map
    ? Object.fromEntries(Object.entries(map).map(([id, value]) => [id === oldId ? newId : id, value]))
    : map;

type Owner = {
  readonly store: TalkStore;
  readonly rules: TalkRules;
  readonly mesh: PeerMesh;
  readonly media: ReturnType<typeof createRemoteMedia>;
  readonly send: (connectionId: string, payload: SignalPayload) => void;
  /** Tells the others if the user is muted, and which of their streams is the camera and which is the screen. */
  readonly introduce: () => void;
};

/** The other people in the talk: the list that views show, and a link to each. */
export function createPeers({ store, rules, mesh, media, send, introduce }: Owner) {
  /** User id → the lost connection, while it may still come back. */
  const dropped = new Map<string, string>();
  const dropTimers = createIdleTimers(MAX_RETURN_MS);
  const missedTimers = createIdleTimers(MISSED_FOR_MS);
  const leaveTimers = createIdleTimers(rules.leaveSoundAfterMs);
  const linkTimers = new Set<ReturnType<typeof setTimeout>>();

  const peers = () => store.getState().peers;
  const isAlone = () => Object.keys(peers()).length === 0;

  function addLinkLater(connectionId: string, ms: number) {
    const timer = setTimeout(() => {
      linkTimers.delete(timer);
      if (!peers()[connectionId]) return;
      mesh.add(connectionId);
      shareBandwidth();
    }, ms);
    linkTimers.add(timer);
  }

  /** Adapts the quality of the user's video to the number of links, because they share the upload. */
  function shareBandwidth() {
    const { cameraOn, screenOn } = store.getState();
    if (cameraOn || screenOn) mesh.retune();
  }

  function add({ userId, connectionId }: Participant) {
    if (peers()[connectionId]) return;
    const peer = { userId, speaking: false, muted: false, deafened: false };
    store.setState({ peers: { ...peers(), [connectionId]: peer } });
    rules.onPeerAdded?.();
  }

  function remove(connectionId: string) {
    mesh.remove(connectionId);
    media.remove(connectionId);
    const { [connectionId]: _gone, ...others } = peers();
    store.setState({ peers: others });
    shareBandwidth();
  }

  /** Stops waiting for a lost connection and returns its id. */
  function takeDropped(userId: string): string | undefined {
    const connectionId = dropped.get(userId);
    dropped.delete(userId);
    dropTimers.cancel(userId);
    return connectionId;
  }

  function drop(userId: string, connectionId: string) {
    const earlier = takeDropped(userId);
    if (earlier && earlier !== connectionId) remove(earlier);
    dropped.set(userId, connectionId);
    const giveUpLater = () =>
      dropTimers.restart(userId, () => {
        // The person has lost their connection to the server, but can still be heard.
        if (isLinked(mesh.stats(connectionId)?.state)) return giveUpLater();
        dropped.delete(userId);
        remove(connectionId);
        sounds.peerLeave();
        startMissedTimer(userId);
      });
    giveUpLater();
  }

  function startMissedTimer(userId: string) {
    missedTimers.restart(userId, () => {
      if (getHub().state !== 'Connected') startMissedTimer(userId);
      else if (isAlone()) rules.onGiveUp?.();
    });
  }

  /** Returns true if the peer was already here and continues with the same link under another id. */
  function resume({ userId, connectionId, resumes }: JoinedPeer): boolean {
    const lost = takeDropped(userId);
    missedTimers.cancel(userId);
    // The server may see the new connection before it notices that the old one is gone.
    const isKnown = resumes !== undefined && peers()[resumes]?.userId === userId;
    if (isKnown && mesh.rename(resumes, connectionId)) {
      media.rename(resumes, connectionId);
      const state = store.getState();
      store.setState({
        peers: renameKey(state.peers, resumes, connectionId),
        videoStreams: renameKey(state.videoStreams, resumes, connectionId),
        screenStreams: renameKey(state.screenStreams, resumes, connectionId),
      });
      if (lost && lost !== resumes) remove(lost);
      return true;
    }
    if (lost && lost !== connectionId) remove(lost);
    if (isKnown && peers()[resumes]) remove(resumes);
    return false;
  }

  return {
    /** Handles the list that the server sends when the user joins. After a reconnect, some servers send it again. */
    handleParticipants(participants: readonly Participant[]) {
      const here = new Set(participants.map(({ connectionId }) => connectionId));
      const missing = (userId: string) =>
        Object.keys(peers()).find(id => peers()[id]?.userId === userId && !here.has(id));
      participants.forEach((participant, index) => {
        const { userId, connectionId } = participant;
        // This person may also have lost their connection, and come back while this page was offline.
        if (!peers()[connectionId]) resume({ ...participant, resumes: missing(userId) });
        add(participant);
        leaveTimers.cancel(userId);
        addLinkLater(connectionId, index * rules.linkEveryMs);
      });
      for (const [id, { userId, link }] of Object.entries(peers())) {
        if (here.has(id)) continue;
        // Don't wait for people who never connected. They may come from late events about the previous talk.
        if (link === undefined || link === 'connecting') remove(id);
        else drop(userId, id);
      }
    },
    handleJoined(peer: JoinedPeer) {
      const { userId, connectionId, resumes } = peer;
      const isBack = resume(peer);
      const wasJustHere = leaveTimers.cancel(userId);
      introduce();
      if (isBack) return;
      add(peer);
      if (isBotConnection(connectionId)) return;
      if (!wasJustHere) sounds.peerJoin();
      // A peer that resumes expects its old link, which no longer exists on this side.
      if (resumes) send(connectionId, { reset: true });
      addLinkLater(connectionId, NEWCOMER_FIRST_MS);
    },
    handleLeft({ connectionId, dropped: isLost, ...left }: LeftPeer) {
      const userId = left.userId ?? peers()[connectionId]?.userId;
      if (!peers()[connectionId]) {
        // The person had lost their connection, and has now hung up.
        if (!isLost && userId && missedTimers.cancel(userId) && isAlone()) rules.onAlone?.();
        return;
      }
      const isBot = isBotConnection(connectionId);
      if (isLost && userId && !isBot && mesh.has(connectionId)) {
        drop(userId, connectionId);
        return;
      }
      if (userId && dropped.get(userId) === connectionId) takeDropped(userId);
      remove(connectionId);
      if (isBot) return;
      leaveTimers.restart(userId || connectionId, () => {
        sounds.peerLeave();
        if (isAlone()) rules.onAlone?.();
      });
    },
    handlePeerState({ connectionId, userId, muted, deafened, speaking }: PeerAudioState) {
      const peer = peers()[connectionId];
      if (!peer) return;
      const changed = { ...peer, userId, muted, deafened, speaking };
      store.setState({ peers: { ...peers(), [connectionId]: changed } });
      if (muted !== peer.muted) media.apply(userId);
    },
    async handleSignal({ fromConnectionId: connectionId, fromUserId: userId, payload }: SignalEnvelope) {
      const isNew = !mesh.has(connectionId);
      add({ connectionId, userId });
      await mesh.signal(connectionId, payload);
      if (isNew) shareBandwidth();
    },
    removeAll() {
      for (const id of Object.keys(peers())) remove(id);
    },
    close() {
      dropTimers.cancelAll();
      missedTimers.cancelAll();
      leaveTimers.cancelAll();
      linkTimers.forEach(clearTimeout);
    },
  };
}
