import type {
  JoinedPeer,
  LeftPeer,
  Participant,
  PeerAudioState,
  SignalEnvelope,
  SignalPayload,
} from '#contract/voice/calls.ts';
import { slidingTimers } from '#core/async.ts';
import { getHub } from '#core/hub/chatHub.ts';
import { sounds } from '#core/sounds/sounds.ts';
import { isLinked } from '../linkStates.ts';
import type { PeerMesh } from '../mesh/meshTypes.ts';
import type { createRemoteMedia } from './remoteMedia.ts';
import type { TalkRules, TalkStore } from './rules.ts';
import type { ByPeer, TalkPeer } from './talkState.ts';

/** A lost connection may come back under another id for so long. */
const COMES_BACK_MS = 18_000;
/** Outages of a minute and a half heal by themselves. Nobody waits much longer for the other one of a call. */
const MISSED_FOR_MS = 80_000;
/** The newcomer offers first; only if nothing has come by then does this side begin. */
const NEWCOMER_FIRST_MS = 2_000;

/** Music bots take part like people, but come and go without a sound and make their links themselves. */
export const isBotConnection = (connectionId: string): boolean => connectionId.startsWith('bot:');

/** The same map, in the same order, with the entry under another key. */
const renamed = <Value>(map: ByPeer<Value>, oldId: string, newId: string): ByPeer<Value> =>
  oldId in map
    ? Object.fromEntries(Object.entries(map).map(([id, value]) => [id === oldId ? newId : id, value]))
    : map;

type Owner = {
  readonly store: TalkStore;
  readonly rules: TalkRules;
  readonly mesh: PeerMesh;
  readonly media: ReturnType<typeof createRemoteMedia>;
  readonly send: (connectionId: string, payload: SignalPayload) => void;
  /** Tells which of the user's streams is which. */
  readonly tellKinds: () => void;
};

/** Who else is in the talk: the list that the views show, and a link to each. */
export function createPeers({ store, rules, mesh, media, send, tellKinds }: Owner) {
  /** User id → the connection that was lost, for as long as it may come back. */
  const dropped = new Map<string, string>();
  const dropTimers = slidingTimers(COMES_BACK_MS);
  const missedTimers = slidingTimers(MISSED_FOR_MS);
  const leaveTimers = slidingTimers(rules.leaveSoundAfterMs);
  const linkTimers = new Set<ReturnType<typeof setTimeout>>();

  const peers = () => store.getState().peers;
  const isAlone = () => Object.keys(peers()).length === 0;

  function linkLater(connectionId: string, ms: number) {
    const timer = setTimeout(() => {
      linkTimers.delete(timer);
      if (!peers()[connectionId]) return;
      mesh.add(connectionId);
      shareBandwidth();
    }, ms);
    linkTimers.add(timer);
  }

  /** All links share what goes out, so their number decides on the quality of each. */
  function shareBandwidth() {
    const { cameraOn, screenOn } = store.getState();
    if (cameraOn || screenOn) mesh.retune();
  }

  function change(connectionId: string, part: Partial<TalkPeer>) {
    const peer = peers()[connectionId];
    if (peer) store.setState({ peers: { ...peers(), [connectionId]: { ...peer, ...part } } });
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

  /** Ends the wait for a lost connection, and gives its id. */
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
    change(connectionId, { isLost: true });
    const giveUpLater = () =>
      dropTimers.restart(userId, () => {
        // They have lost the server, and can be heard all the same.
        if (isLinked(mesh.stats(connectionId)?.state)) return giveUpLater();
        dropped.delete(userId);
        remove(connectionId);
        sounds.peerLeave();
        miss(userId);
      });
    giveUpLater();
  }

  function miss(userId: string) {
    missedTimers.restart(userId, () => {
      if (getHub().state !== 'Connected') miss(userId);
      else if (isAlone()) rules.onGiveUp?.();
    });
  }

  /** Whether the peer is one who was here, and goes on with the same link under another id. */
  function resume({ userId, connectionId, resumes }: JoinedPeer): boolean {
    const lost = takeDropped(userId);
    missedTimers.cancel(userId);
    // The server may hear of the new connection before it misses the old one.
    const isKnown = resumes !== undefined && peers()[resumes]?.userId === userId;
    if (isKnown && mesh.rename(resumes, connectionId)) {
      media.rename(resumes, connectionId);
      const state = store.getState();
      store.setState({
        peers: renamed(state.peers, resumes, connectionId),
        videoStreams: renamed(state.videoStreams, resumes, connectionId),
        screenStreams: renamed(state.screenStreams, resumes, connectionId),
      });
      change(connectionId, { isLost: false });
      if (lost && lost !== resumes) remove(lost);
      return true;
    }
    if (lost && lost !== connectionId) remove(lost);
    if (isKnown && peers()[resumes]) remove(resumes);
    return false;
  }

  return {
    /** Those who are here, told when the user joins, and again when their own connection was lost and is back. */
    meet(participants: readonly Participant[]) {
      const here = new Set(participants.map(({ connectionId }) => connectionId));
      const missing = (userId: string) =>
        Object.keys(peers()).find(id => peers()[id]?.userId === userId && !here.has(id));
      participants.forEach((participant, index) => {
        const { userId, connectionId } = participant;
        // Their connection was lost too, and came back while nobody could tell.
        if (!peers()[connectionId]) resume({ ...participant, resumes: missing(userId) });
        add(participant);
        leaveTimers.cancel(userId);
        linkLater(connectionId, index * rules.linkEveryMs);
      });
      for (const [id, { userId, link }] of Object.entries(peers())) {
        if (here.has(id)) continue;
        // Nobody who was only heard of is waited for: what the server said of the last talk may arrive in this one.
        if (link === undefined || link === 'connecting') remove(id);
        else drop(userId, id);
      }
    },
    joined(peer: JoinedPeer) {
      const { userId, connectionId, resumes } = peer;
      const isBack = resume(peer);
      const wasJustHere = leaveTimers.cancel(userId);
      tellKinds();
      if (isBack) return;
      add(peer);
      if (isBotConnection(connectionId)) return;
      if (!wasJustHere) sounds.peerJoin();
      // A peer that resumes expects its old link, which is gone on this side.
      if (resumes) send(connectionId, { reset: true });
      linkLater(connectionId, NEWCOMER_FIRST_MS);
    },
    left({ connectionId, dropped: isLost, userId = peers()[connectionId]?.userId }: LeftPeer) {
      if (!peers()[connectionId]) {
        // They were lost, and have hung up meanwhile.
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
    hearState({ connectionId, userId, muted, deafened, speaking }: PeerAudioState) {
      const peer = peers()[connectionId];
      if (!peer) return;
      change(connectionId, { userId, muted, deafened, speaking });
      if (muted !== peer.muted) media.apply(userId);
    },
    async hearSignal({ fromConnectionId: connectionId, fromUserId: userId, payload }: SignalEnvelope) {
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
