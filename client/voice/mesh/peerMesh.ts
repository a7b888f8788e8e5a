import type { SignalPayload } from '#contract/talk/calls.ts';
import { ignoreFailure } from '#core/async.ts';
import type { LinkStats, PeerMesh, PeerMeshOptions, TrackKind } from '../types.ts';
import { isSameConnection, tuneOpusSdp, whatIsAnswered, withOffer, withoutOffer } from './descriptions.ts';
import { currentIceServers, hasTurnServer, peerConnectionConfig } from './iceServers.ts';
import {
  healthAfterRebuild,
  type LinkHealth,
  newLinkHealth,
  type RepairAction,
  stepLinkHealth,
} from './linkHealth.ts';
import { deriveLinkStats, parseRtcStats, type RtcSample, signalBars, statsLine } from './linkStats.ts';

/** In the order in which they are added to a new link. */
const TRACK_KINDS: readonly TrackKind[] = ['mic', 'camera', 'screen', 'screenAudio'];
const SAMPLE_EVERY_MS = 2_000;
const LOG_LINES = 80;

/** The connection to one peer. It is replaced when nothing else helps; what is carried over outlives it. */
type PeerLink = Carried & {
  /** The peer's hub connection. */
  id: string;
  readonly pc: RTCPeerConnection;
  /** Fails when the connection is closed. */
  readonly closed: Promise<never>;
  readonly close: () => void;
  /** When both sides offer at once, the polite one takes its offer back. */
  polite: boolean;
  makingOffer: boolean;
  ignoreOffer: boolean;
  /** Candidates that came before the description they belong to. */
  readonly pending: RTCIceCandidateInit[];
  readonly senders: Map<TrackKind, RTCRtpSender>;
  /** As last reported. */
  bars: number;
  sample: { readonly read: RtcSample; readonly at: number } | null;
  stats: LinkStats | null;
};

type Carried = {
  health: LinkHealth;
  /** Only ways through a relay. */
  readonly relay: boolean;
  readonly log: string[];
};

type Rebuild = { readonly relay?: boolean; readonly askedByPeer?: boolean };

/** What arrives from one peer is handled strictly in order. */
type SignalQueue = { last: Promise<void> };

/** A closed connection never finishes what it was asked to do. Nothing else may wait for that. */
const whileOpen = ({ closed }: PeerLink, work: Promise<void>): Promise<void> => Promise.race([work, closed]);

/** Describes this side to the other: an answer to its offer, or an offer. */
async function negotiate(pc: RTCPeerConnection): Promise<void> {
  const isAnswer = pc.signalingState === 'have-remote-offer';
  const { type, sdp = '' } = isAnswer ? await pc.createAnswer() : await pc.createOffer();
  await pc.setLocalDescription({ type, sdp: tuneOpusSdp(sdp) });
}

export function createPeerMesh(options: PeerMeshOptions): PeerMesh {
  const { tag, myId, send } = options;
  const links = new Map<string, PeerLink>();
  const queues = new Map<string, SignalQueue>();
  const tracks = new Map<TrackKind, { readonly track: MediaStreamTrack; readonly stream: MediaStream }>();
  let isOpen = false;
  let timer: ReturnType<typeof setInterval> | undefined;

  const warn = (what: string, error: unknown) => console.warn(`[${tag}] ${what}`, error);
  const isPolite = (peerId: string) => myId() > peerId;
  /** False once the link was dropped or replaced. */
  const isCurrent = (link: PeerLink) => links.get(link.id) === link;

  function note({ log }: PeerLink, text: string) {
    log.push(`${new Date().toISOString().slice(11, 23)} ${text}`);
    if (log.length > LOG_LINES) log.shift();
  }

  function createLink(peerId: string, carried: Partial<Carried> = {}): PeerLink {
    const { relay = false, health = newLinkHealth(Date.now()), log = [] } = carried;
    const pc = new RTCPeerConnection(peerConnectionConfig(currentIceServers(), relay));
    let fail: (reason: Error) => void = () => undefined;
    const closed = new Promise<never>((_, reject) => {
      fail = reject;
    });
    void ignoreFailure(closed, 'only those who wait need to know');
    const link: PeerLink = {
      id: peerId,
      pc,
      closed,
      close() {
        pc.close();
        fail(new Error('The connection was closed.'));
      },
      polite: isPolite(peerId),
      makingOffer: false,
      ignoreOffer: false,
      pending: [],
      senders: new Map(),
      health,
      relay,
      log,
      bars: -1,
      sample: null,
      stats: null,
    };
    links.set(peerId, link);
    for (const kind of TRACK_KINDS) addSender(link, kind);
    listen(link);
    timer ??= setInterval(() => void sampleAll(), SAMPLE_EVERY_MS);
    return link;
  }

  function listen(link: PeerLink) {
    const { pc } = link;
    pc.onnegotiationneeded = () => offer(link);
    pc.onicecandidate = ({ candidate }) => {
      if (candidate?.candidate) send(link.id, { candidate: candidate.toJSON() });
    };
    pc.onconnectionstatechange = () => evaluate(link);
    pc.oniceconnectionstatechange = () => evaluate(link);
    pc.ontrack = ({ track, streams: [stream] }) => {
      if (stream) options.onTrack(link.id, track, stream);
    };
  }

  function drop({ id, pc, close }: PeerLink) {
    links.delete(id);
    pc.onnegotiationneeded = null;
    pc.onicecandidate = null;
    pc.onconnectionstatechange = null;
    pc.oniceconnectionstatechange = null;
    pc.ontrack = null;
    close();
  }

  function addSender(link: PeerLink, kind: TrackKind) {
    const local = tracks.get(kind);
    if (!local) return;
    try {
      const sender = link.pc.addTrack(local.track, local.stream);
      link.senders.set(kind, sender);
      options.tune?.(kind, sender, links.size);
    } catch (error) {
      warn(`could not send ${kind}`, error);
    }
  }

  async function switchTrack(link: PeerLink, kind: TrackKind, sender: RTCRtpSender) {
    const track = tracks.get(kind)?.track ?? null;
    try {
      await sender.replaceTrack(track);
      if (track) options.tune?.(kind, sender, links.size);
    } catch (error) {
      if (isCurrent(link)) warn(`could not switch ${kind} track`, error);
    }
  }

  async function describe(link: PeerLink) {
    const { pc } = link;
    await negotiate(pc);
    if (!pc.localDescription || !isCurrent(link)) return;
    const { type, sdp } = pc.localDescription;
    const isAnswer = type === 'answer';
    send(link.id, {
      description: { type, sdp: isAnswer ? withOffer(sdp, pc.remoteDescription?.sdp) : sdp },
    });
  }

  async function offer(link: PeerLink) {
    const { pc } = link;
    link.makingOffer = true;
    try {
      await describe(link);
    } catch (error) {
      // The peer's own offer came first, or the link is gone: neither is a fault.
      if (pc.signalingState !== 'have-remote-offer' && pc.signalingState !== 'closed')
        warn('offer failed', error);
    } finally {
      link.makingOffer = false;
    }
  }

  async function handle(peerId: string, payload: SignalPayload) {
    if ('reset' in payload) {
      rebuild(peerId, { askedByPeer: true });
      return;
    }
    const link = links.get(peerId) ?? openLink(peerId);
    if (link.pc.signalingState === 'closed') return;
    try {
      if ('description' in payload) await hearDescription(link, payload.description);
      else await whileOpen(link, hearCandidate(link, payload.candidate));
    } catch (error) {
      if (isCurrent(link)) warn('signaling error', error);
    }
  }

  async function hearDescription(link: PeerLink, description: RTCSessionDescriptionInit) {
    if (description.type !== 'offer') {
      await whileOpen(link, hearAnswer(link, description));
      return;
    }
    const { pc, makingOffer, polite } = link;
    const isCrossing = makingOffer || pc.signalingState !== 'stable';
    link.ignoreOffer = isCrossing && !polite;
    if (link.ignoreOffer) return;
    const isKnown = !pc.remoteDescription || isSameConnection(pc.remoteDescription.sdp, description.sdp);
    if (isKnown && isCrossing && pc.remoteDescription) {
      // Chromium plays nothing more that comes over a connection which takes back a later offer than its first.
      note(link, 'offers crossed');
      beginAnew(link, false);
      return;
    }
    const current = isKnown ? link : replaceLink(link);
    await whileOpen(current, apply(current, description));
    await whileOpen(current, describe(current));
  }

  async function hearAnswer(link: PeerLink, { type, sdp }: RTCSessionDescriptionInit) {
    const { pc } = link;
    const answered = whatIsAnswered(pc.localDescription?.sdp, sdp);
    if (pc.signalingState === 'have-local-offer') {
      if (answered === 'latest') await apply(link, { type, sdp: withoutOffer(sdp) });
    } else if (answered === 'other connection') {
      // The peer has bound itself to a connection that is gone. A new one's offer tells it so.
      replaceLink(link);
    }
  }

  async function apply({ pc, pending }: PeerLink, description: RTCSessionDescriptionInit) {
    await pc.setRemoteDescription(description);
    for (const candidate of pending.splice(0)) {
      await pc.addIceCandidate(candidate).catch(error => warn('queued ICE candidate rejected', error));
    }
  }

  async function hearCandidate({ pc, pending, ignoreOffer }: PeerLink, candidate: RTCIceCandidateInit) {
    if (pc.remoteDescription) {
      await pc.addIceCandidate(candidate).catch(error => {
        if (!ignoreOffer) warn('ICE candidate rejected', error);
      });
    } else if (!ignoreOffer) pending.push(candidate);
  }

  /** Looks at a link's health, tells of changes and repairs what is due. `stats` when they were just taken. */
  function evaluate(link: PeerLink, stats?: { readonly packets: number | null; readonly loss: number }) {
    if (!isCurrent(link)) return;
    const { pc, health: before } = link;
    const { health, action } = stepLinkHealth(before, {
      now: Date.now(),
      conn: pc.connectionState,
      packets: stats?.packets,
      loss: stats?.loss,
      rttMs: link.stats?.rttMs ?? null,
      polite: link.polite,
      passive: options.passive?.(link.id) ?? false,
    });
    const bars = signalBars(health.state, link.stats);
    const isNews = health.state !== before.state || bars !== link.bars;
    link.health = health;
    link.bars = bars;
    if (health.state !== before.state)
      note(link, `${before.state} -> ${health.state} (${pc.connectionState}/${pc.iceConnectionState})`);
    if (isNews) options.onLink(link.id, health.state, bars);
    // Whoever was told may have removed it.
    if (action && isCurrent(link)) repair(link, action);
  }

  function repair(link: PeerLink, action: RepairAction) {
    note(link, `action ${action}`);
    switch (action) {
      case 'restartIce':
        link.pc.restartIce();
        break;
      case 'rebuild':
      case 'rebuildRelay':
        beginAnew(link, action === 'rebuildRelay' && hasTurnServer(currentIceServers()));
        break;
      case 'giveUp':
        options.onGiveUp(link.id);
        break;
    }
  }

  /** Throws the connection away on both sides. */
  function beginAnew({ id }: PeerLink, relay: boolean) {
    send(id, { reset: true });
    rebuild(id, { relay });
  }

  /** Looks at a new link at once. After a long outage that may already call for the next repair. */
  function openLink(peerId: string): PeerLink {
    const link = createLink(peerId);
    evaluate(link);
    return link;
  }

  function rebuild(peerId: string, how: Rebuild) {
    const old = links.get(peerId);
    if (old) evaluate(replaceLink(old, how));
    else if (isOpen) openLink(peerId);
  }

  function replaceLink(old: PeerLink, { relay = false, askedByPeer = false }: Rebuild = {}): PeerLink {
    drop(old);
    const link = createLink(old.id, {
      relay: old.relay || relay,
      health: healthAfterRebuild(old.health, askedByPeer),
      log: old.log,
    });
    options.onRebuilt?.(old.id);
    return link;
  }

  async function sample(link: PeerLink) {
    const report = await link.pc.getStats().catch(() => null);
    if (!report || !isCurrent(link)) return;
    const now = Date.now();
    const read = parseRtcStats(report);
    const { sample: last, health } = link;
    const stats = deriveLinkStats(last?.read ?? null, read, {
      state: health.state,
      seconds: last ? (now - last.at) / 1_000 : 0,
    });
    link.stats = stats;
    link.sample = { read, at: now };
    note(link, statsLine(read, stats));
    evaluate(link, { packets: read.packets, loss: stats.loss });
  }

  async function sampleAll() {
    if (document.hidden) return;
    for (const link of [...links.values()]) await sample(link);
  }

  function stopWithoutLinks() {
    if (links.size > 0) return;
    clearInterval(timer);
    timer = undefined;
  }

  return {
    open() {
      isOpen = true;
    },
    close() {
      isOpen = false;
      [...links.values()].forEach(drop);
      queues.clear();
      tracks.clear();
      stopWithoutLinks();
    },
    get isOpen() {
      return isOpen;
    },
    get size() {
      return links.size;
    },
    has: peerId => links.has(peerId),
    add(peerId) {
      if (isOpen && !links.has(peerId)) openLink(peerId);
    },
    remove(peerId) {
      const link = links.get(peerId);
      if (link) drop(link);
      queues.delete(peerId);
      stopWithoutLinks();
    },
    signal(peerId, payload) {
      if (!isOpen) return Promise.resolve();
      // Whatever came before concerns a connection that is no more.
      if ('reset' in payload) queues.delete(peerId);
      const queue = queues.get(peerId) ?? { last: Promise.resolve() };
      queues.set(peerId, queue);
      queue.last = queue.last.then(async () => {
        if (queues.get(peerId) === queue) await handle(peerId, payload);
      });
      return queue.last;
    },
    setTrack(kind, track, stream) {
      if (track && stream) tracks.set(kind, { track, stream });
      else tracks.delete(kind);
      for (const link of links.values()) {
        const sender = link.senders.get(kind);
        if (sender) void switchTrack(link, kind, sender);
        else addSender(link, kind);
      }
    },
    retune() {
      for (const { senders } of links.values()) {
        for (const [kind, sender] of senders) if (sender.track) options.tune?.(kind, sender, links.size);
      }
    },
    wake() {
      for (const link of links.values()) {
        const { connectionState, iceConnectionState } = link.pc;
        const isBroken = [connectionState, iceConnectionState].some(
          state => state === 'failed' || state === 'disconnected',
        );
        if (!isBroken || options.passive?.(link.id)) continue;
        note(link, 'wake: restart ICE');
        link.pc.restartIce();
      }
      void ignoreFailure(sampleAll(), 'the next look comes by itself');
    },
    stats(peerId) {
      const link = peerId === undefined ? [...links.values()][0] : links.get(peerId);
      return link?.stats ? { ...link.stats, state: link.health.state } : null;
    },
    diagnostics: () =>
      [...links.values()]
        .map(({ id, polite, relay, health, pc, log }) =>
          [
            `peer ${id} polite=${polite} relay=${relay} state=${health.state} conn=${pc.connectionState} ice=${pc.iceConnectionState}`,
            ...log,
          ].join('\n'),
        )
        .join('\n\n'),
    rename(oldId, newId) {
      const link = links.get(oldId);
      if (!link || links.has(newId)) return false;
      links.delete(oldId);
      queues.delete(oldId);
      links.set(newId, link);
      link.id = newId;
      link.polite = isPolite(newId);
      note(link, `re-addressed from ${oldId}`);
      return true;
    },
    refreshRoles() {
      for (const link of links.values()) link.polite = isPolite(link.id);
    },
  };
}
