import type { SignalPayload } from '#contract/voice/calls.ts';
import { addOfferName, isSameConnection, matchAnswer, removeOfferName, tuneOpusSdp } from './descriptions.ts';
import type { PeerLink } from './peerLink.ts';

/** The parts of the mesh that signalling needs. */
type Links = {
  readonly send: (peerId: string, payload: SignalPayload) => void;
  readonly warn: (what: string, error: unknown) => void;
  /** Returns the link to a peer. Creates one if there is none. */
  readonly getOrCreateLink: (peerId: string) => PeerLink;
  /** False once the link has been dropped or replaced. */
  readonly isCurrent: (link: PeerLink) => boolean;
  readonly replace: (link: PeerLink) => PeerLink;
  /** Replaces the connection on both sides, and logs why. */
  readonly rebuildBothSides: (link: PeerLink, why: string) => void;
  /** Rebuilds this side of a link after the peer has rebuilt its own. */
  readonly resetByPeer: (peerId: string) => void;
};

/**
 * An offer is sent again after this time, because the offer or its answer must have been lost. Without an answer, no later
 * change would reach the peer.
 */
const ANSWER_TIMEOUT_MS = 5_000;

/** The signals from one peer, which are handled strictly in order. */
type SignalQueue = { last: Promise<void> };

/** Stops waiting when the connection closes. Calls on a closed connection never finish. */
const whileOpen = ({ closed }: PeerLink, work: Promise<void>): Promise<void> => Promise.race([work, closed]);

/** Creates this side's description: an answer if the other side has made an offer, or else an offer. */
async function negotiate(pc: RTCPeerConnection): Promise<void> {
  const isAnswer = pc.signalingState === 'have-remote-offer';
  const { type, sdp = '' } = isAnswer ? await pc.createAnswer() : await pc.createOffer();
  await pc.setLocalDescription({ type, sdp: tuneOpusSdp(sdp) });
}

/** Sets up links with other pages by exchanging session descriptions and ICE candidates. */
export function createSignalling({ send, warn, ...links }: Links) {
  const queues = new Map<string, SignalQueue>();

  async function describe(link: PeerLink) {
    const { pc } = link;
    await negotiate(pc);
    if (!pc.localDescription || !links.isCurrent(link)) return;
    const { type, sdp } = pc.localDescription;
    if (type === 'offer') sendOffer(link);
    else send(link.id, { description: { type, sdp: addOfferName(sdp, pc.remoteDescription?.sdp) } });
  }

  /** Sends the current offer, and repeats it until there is an answer. */
  function sendOffer(link: PeerLink) {
    const { pc } = link;
    clearTimeout(link.answerTimer);
    if (pc.signalingState !== 'have-local-offer' || !pc.localDescription) return;
    const { type, sdp } = pc.localDescription;
    send(link.id, { description: { type, sdp } });
    link.answerTimer = setTimeout(sendOffer, ANSWER_TIMEOUT_MS, link);
  }

  async function offer(link: PeerLink) {
    const { pc } = link;
    link.makingOffer = true;
    try {
      await describe(link);
    } catch (error) {
      // No warning if the peer's own offer came first, or if the link was dropped.
      if (pc.signalingState !== 'have-remote-offer' && pc.signalingState !== 'closed')
        warn('offer failed', error);
    } finally {
      link.makingOffer = false;
    }
  }

  async function handle(peerId: string, payload: SignalPayload) {
    if ('reset' in payload) {
      links.resetByPeer(peerId);
      return;
    }
    const link = links.getOrCreateLink(peerId);
    if (link.pc.signalingState === 'closed') return;
    try {
      if ('description' in payload) await handleDescription(link, payload.description);
      else await whileOpen(link, handleCandidate(link, payload.candidate));
    } catch (error) {
      if (links.isCurrent(link)) warn('signaling error', error);
    }
  }

  async function handleDescription(link: PeerLink, description: RTCSessionDescriptionInit) {
    if (description.type !== 'offer') {
      await whileOpen(link, handleAnswer(link, description));
      return;
    }
    const { pc, makingOffer, polite } = link;
    const isCrossing = makingOffer || pc.signalingState !== 'stable';
    link.ignoreOffer = isCrossing && !polite;
    if (link.ignoreOffer) return;
    /** True if the description is from the same connection as the last one. Null if it is the first. */
    const isSame = pc.remoteDescription && isSameConnection(pc.remoteDescription.sdp, description.sdp);
    // In Chromium, some connections that roll back their first offer never gather ICE candidates. Connections that roll
    // back a later one stop playing what they receive.
    if (isCrossing && isSame) {
      links.rebuildBothSides(link, 'offers crossed');
      return;
    }
    const current = isCrossing || isSame === false ? links.replace(link) : link;
    await whileOpen(current, apply(current, description));
    await whileOpen(current, describe(current));
  }

  async function handleAnswer(link: PeerLink, { type, sdp }: RTCSessionDescriptionInit) {
    const { pc } = link;
    const answered = matchAnswer(pc.localDescription?.sdp, sdp);
    if (pc.signalingState === 'have-local-offer') {
      if (answered === 'latest') await apply(link, { type, sdp: removeOfferName(sdp) });
    } else if (answered === 'other connection') {
      // The peer answers a connection that this side has closed. The new connection sends an offer, so the
      // peer replaces its own, too.
      links.replace(link);
    }
  }

  async function apply({ pc, pending }: PeerLink, description: RTCSessionDescriptionInit) {
    await pc.setRemoteDescription(description);
    for (const candidate of pending.splice(0)) {
      await pc.addIceCandidate(candidate).catch(error => warn('queued ICE candidate rejected', error));
    }
  }

  async function handleCandidate({ pc, pending, ignoreOffer }: PeerLink, candidate: RTCIceCandidateInit) {
    if (pc.remoteDescription) {
      await pc.addIceCandidate(candidate).catch(error => {
        if (!ignoreOffer) warn('ICE candidate rejected', error);
      });
    } else if (!ignoreOffer) pending.push(candidate);
  }

  return {
    offer,
    /** Call this when either side has reconnected, because the last offer may have been lost. */
    resendOffer: sendOffer,
    handleSignal(peerId: string, payload: SignalPayload): Promise<void> {
      // Earlier signals belong to a connection that no longer exists.
      if ('reset' in payload) queues.delete(peerId);
      const queue = queues.get(peerId) ?? { last: Promise.resolve() };
      queues.set(peerId, queue);
      queue.last = queue.last.then(async () => {
        if (queues.get(peerId) === queue) await handle(peerId, payload);
      });
      return queue.last;
    },
    /** Drops signals from this peer that haven't been handled yet. */
    forget: (peerId: string) => queues.delete(peerId),
    forgetAll: () => queues.clear(),
  };
}
