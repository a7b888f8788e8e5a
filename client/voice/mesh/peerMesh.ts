/*
 * Keeps one WebRTC connection per peer and repairs it when it fails. `links` is the shared state:
 * the local tracks and the signalling work on the same links as the code here. Connection events
 * and a measurement every two seconds both lead to `evaluate`, which steps the link's health,
 * reports changes and hands a due action to `repair`. A replaced link is a new object under the
 * same id, so code that resumes after waiting has to ask `isCurrent` first. `open` has to come
 * before `add` and `signal`, which otherwise do nothing.
 */
import { ignoreFailure } from '#core/async.ts';
import { getIceServers, hasTurnServer } from './iceServers.ts';
import {
  getHealthAfterRebuild,
  getHealthAfterReconnect,
  type RepairAction,
  stepLinkHealth,
} from './linkHealth.ts';
import { getSignalBars } from './linkStats.ts';
import { createLocalTracks } from './localTracks.ts';
import type { PeerMesh, PeerMeshOptions } from './meshTypes.ts';
import { addToLog, type Carried, createPeerLink, type PeerLink, updateStats } from './peerLink.ts';
import { createSignalling } from './signalling.ts';

const SAMPLE_EVERY_MS = 2_000;

type Rebuild = { readonly relay?: boolean; readonly askedByPeer?: boolean };

const isBroken = ({ pc }: PeerLink) =>
  [pc.connectionState, pc.iceConnectionState].some(state => state === 'failed' || state === 'disconnected');

const getDiagnostics = ({ id, polite, relay, health, pc, log }: PeerLink) =>
  [
    `peer ${id} polite=${polite} relay=${relay} state=${health.state} conn=${pc.connectionState} ice=${pc.iceConnectionState}`,
    ...log,
  ].join('\n');

export function createPeerMesh(options: PeerMeshOptions): PeerMesh {
  const { tag, myId, send } = options;
  const links = new Map<string, PeerLink>();
  let isOpen = false;
  let timer: ReturnType<typeof setInterval> | undefined;

  const warn = (what: string, error: unknown) => console.warn(`[${tag}] ${what}`, error);
  // Compares the ids as strings, so the two sides come to opposite answers: between `ada` and
  // `ben`, Ben is polite.
  const isPolite = (peerId: string) => myId() > peerId;
  /** False once the link has been dropped or replaced. */
  const isCurrent = (link: PeerLink) => links.get(link.id) === link;

  const tracks = createLocalTracks({ links, tune: options.tune, warn });
  const signalling = createSignalling({
    send,
    warn,
    isCurrent,
    getOrCreateLink: peerId => links.get(peerId) ?? openLink(peerId),
    replace: link => replaceLink(link),
    rebuildBothSides(link, why) {
      addToLog(link, why);
      rebuildBothSides(link, false);
    },
    resetByPeer: peerId => rebuild(peerId, { askedByPeer: true }),
  });

  /** Creates a link and reports it right away, so that views show it as connecting. */
  function openLink(peerId: string): PeerLink {
    const link = createLink(peerId);
    evaluate(link);
    return link;
  }

  function createLink(peerId: string, carried: Partial<Carried> = {}): PeerLink {
    const link = createPeerLink(peerId, isPolite(peerId), carried);
    links.set(peerId, link);
    // The link is in `links` by now, so the peer count passed to `tune` includes it.
    tracks.addTo(link);
    // Handlers attached here still get the `negotiationneeded` event that adding tracks causes,
    // because the browser fires it in a later task.
    listen(link);
    timer ??= setInterval(() => void sampleAll(), SAMPLE_EVERY_MS);
    return link;
  }

  function listen(link: PeerLink) {
    const { pc } = link;
    pc.onnegotiationneeded = () => signalling.offer(link);
    pc.onicecandidate = ({ candidate }) => {
      // Skips the empty candidate that marks the end. `link.id` is read when the event fires, so
      // it is right after a rename too.
      if (candidate?.candidate) send(link.id, { candidate: candidate.toJSON() });
    };
    pc.onconnectionstatechange = () => evaluate(link);
    pc.oniceconnectionstatechange = () => evaluate(link);
    pc.ontrack = ({ track, streams: [stream] }) => {
      if (stream) options.onTrack(link.id, track, stream);
    };
  }

  function drop({ id, pc, close, answerTimer }: PeerLink) {
    // From here on `isCurrent` is false for this link, so a measurement that is still under way is
    // discarded.
    links.delete(id);
    clearTimeout(answerTimer);
    pc.onnegotiationneeded = null;
    pc.onicecandidate = null;
    pc.onconnectionstatechange = null;
    pc.oniceconnectionstatechange = null;
    pc.ontrack = null;
    close();
  }

  async function sampleAll() {
    // A hidden page's timers are slow or paused. Its links would seem silent, and be rebuilt for no reason.
    if (document.hidden) return;
    // Goes through a copy, because links can be replaced during the wait and the new ones would be
    // visited as well.
    for (const link of [...links.values()]) {
      const report = await link.pc.getStats().catch(() => null);
      if (report && isCurrent(link)) evaluate(link, updateStats(link, report));
    }
  }

  function stopTimerIfEmpty() {
    if (links.size > 0) return;
    clearInterval(timer);
    timer = undefined;
  }

  /** Checks a link's health, reports changes and starts a repair if one is due. Pass `stats` if they were just measured. */
  function evaluate(link: PeerLink, stats?: { readonly packets: number | null; readonly loss: number }) {
    if (!isCurrent(link)) return;
    const { pc, health: before } = link;
    // Without a measurement `packets` is undefined, which differs from null, a measurement without
    // incoming audio.
    const { health, action } = stepLinkHealth(before, {
      now: performance.now(),
      conn: pc.connectionState,
      packets: stats?.packets,
      loss: stats?.loss,
      rttMs: link.stats?.rttMs ?? null,
      polite: link.polite,
      passive: options.passive?.(link.id) ?? false,
    });
    const bars = getSignalBars(health.state, link.stats);
    const hasChanged = health.state !== before.state || bars !== link.bars;
    // Stored before the listener runs, so that `stats` called from it returns the new state.
    link.health = health;
    link.bars = bars;
    if (health.state !== before.state)
      addToLog(link, `${before.state} -> ${health.state} (${pc.connectionState}/${pc.iceConnectionState})`);
    // A new link has -1 bars, so its first evaluation is always reported.
    if (hasChanged) options.onLink(link.id, health.state, bars);
    // A listener may have removed the link.
    if (action && isCurrent(link)) repair(link, action);
  }

  function repair(link: PeerLink, action: RepairAction) {
    addToLog(link, `action ${action}`);
    switch (action) {
      case 'restartIce':
        link.pc.restartIce();
        break;
      case 'rebuild':
      case 'rebuildRelay':
        // Without a TURN server a relay-only connection could never be made, so this becomes an
        // ordinary rebuild.
        rebuildBothSides(link, action === 'rebuildRelay' && hasTurnServer(getIceServers()));
        break;
      case 'giveUp':
        // The link stays in `links`; nothing here closes it.
        options.onGiveUp(link.id);
        break;
    }
  }

  function rebuildBothSides({ id }: PeerLink, relay: boolean) {
    // Goes out first, so that it precedes the offer of the new connection.
    send(id, { reset: true });
    rebuild(id, { relay });
  }

  function rebuild(peerId: string, how: Rebuild) {
    const old = links.get(peerId);
    if (old) evaluate(replaceLink(old, how));
    else if (isOpen) openLink(peerId);
  }

  function replaceLink(old: PeerLink, { relay = false, askedByPeer = false }: Rebuild = {}): PeerLink {
    // Must come before `createLink`: `drop` deletes by id and would otherwise remove the new link.
    drop(old);
    // Once `relay` has been set, it stays true through later replacements.
    const link = createLink(old.id, {
      relay: old.relay || relay,
      health: getHealthAfterRebuild(old.health, askedByPeer),
      log: old.log,
    });
    options.onRebuilt?.(old.id);
    return link;
  }

  /** Call this when either side has a new connection to the server, and so a new id. */
  function resetAfterReconnect(link: PeerLink) {
    link.polite = isPolite(link.id);
    link.health = getHealthAfterReconnect(link.health, performance.now());
  }

  return {
    open() {
      isOpen = true;
    },
    close() {
      isOpen = false;
      [...links.values()].forEach(drop);
      signalling.forgetAll();
      tracks.clear();
      stopTimerIfEmpty();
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
      signalling.forget(peerId);
      stopTimerIfEmpty();
    },
    signal(peerId, payload) {
      return isOpen ? signalling.handleSignal(peerId, payload) : Promise.resolve();
    },
    setTrack: tracks.set,
    retune: tracks.retune,
    wake() {
      for (const link of links.values()) {
        signalling.resendOffer(link);
        if (!isBroken(link) || options.passive?.(link.id)) continue;
        addToLog(link, 'wake: restart ICE');
        link.pc.restartIce();
      }
      void ignoreFailure(sampleAll(), 'the next measurement follows by itself');
    },
    stats(peerId) {
      const link = peerId === undefined ? [...links.values()][0] : links.get(peerId);
      // The state can change between measurements, so it is taken from `health`.
      return link?.stats ? { ...link.stats, state: link.health.state } : null;
    },
    diagnostics: () => [...links.values()].map(getDiagnostics).join('\n\n'),
    rename(oldId, newId) {
      const link = links.get(oldId);
      if (!link || links.has(newId)) return false;
      // The key and `link.id` have to change together, or `isCurrent` would treat the link as
      // dropped.
      links.delete(oldId);
      signalling.forget(oldId);
      links.set(newId, link);
      link.id = newId;
      resetAfterReconnect(link);
      addToLog(link, `re-addressed from ${oldId}`);
      // An offer that is still unanswered may have gone to the old id.
      signalling.resendOffer(link);
      return true;
    },
    refreshRoles() {
      // `myId` must already return the new id, since the roles are computed from it.
      links.forEach(resetAfterReconnect);
    },
  };
}
