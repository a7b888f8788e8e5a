/*
 * Streams a tune over WebRTC from the bot to each peer in a voice channel. Signals from the hub
 * create, negotiate and close one link per peer. Independently of them, a 20 ms timer asks
 * `playing` for the song and position, picks the matching Opus packet and writes it to every link.
 * The caller must call `close` when the bot leaves, or the timer and the connections stay open.
 */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { MediaStreamTrack, RTCPeerConnection } from 'werift';
import type { SignalPayload } from '#contract/voice/calls.ts';
import { opusPackets } from './opusPackets.ts';

/** Tunes that the bot can play. Songs aren't looked up, so each song gets one of these tunes. */
const TUNES = ['porch-light', 'slow-tide', 'paper-lanterns'] as const;
const PACKET_MS = 20;
/** 20 ms at Opus's clock rate of 48 kHz. */
const SAMPLES_A_PACKET = 960;

/**
 * Shared by all bots, so each tune is read and split once per process.
 */
const loaded = new Map<string, readonly Buffer[]>();

/** Returns the same tune every time for the same song. */
function getTune(title: string): readonly Buffer[] {
  // Adds up the code points and takes the remainder. `Slow` gives 83 + 108 + 111 + 119 = 421, and
  // 421 % 3 = 1 picks `slow-tide`.
  const sum = [...title].reduce((total, letter) => total + (letter.codePointAt(0) ?? 0), 0);
  const name = TUNES[sum % TUNES.length] ?? TUNES[0];
  const packets =
    loaded.get(name) ?? opusPackets(readFileSync(join(import.meta.dirname, `tunes/${name}.opus`)));
  loaded.set(name, packets);
  return packets;
}

type Bot = {
  readonly connectionId: string;
  readonly send: (connectionId: string, payload: SignalPayload) => void;
  /** The song and its position. Null if nothing is playing. */
  readonly playing: () => { readonly title: string; readonly ms: number } | null;
};

type Link = {
  readonly pc: RTCPeerConnection;
  readonly track: MediaStreamTrack;
  /** ICE candidates that arrived before the remote description. */
  readonly early: RTCIceCandidateInit[];
};

/** The bot's connections to everyone in a voice channel. They carry its music. */
export function musicLinks({ connectionId: ownId, send, playing }: Bot) {
  // Holds promises, not finished links, so signals that arrive while a link is being made share it
  // instead of making a second one.
  const links = new Map<string, Promise<Link>>();
  // Loading starts when a bot is created. Each function that needs the library awaits this same
  // promise.
  const library = import('werift');
  let sequence = 0;
  let startedAt = performance.now();
  // Counts the 20 ms slots handled since `startedAt`, including silent ones. `sequence` counts
  // only packets that were sent.
  let sent = 0;

  async function makeLink(peerId: string): Promise<Link> {
    const { MediaStreamTrack, RTCPeerConnection, RTCRtpCodecParameters } = await library;
    // The payload type must match the one in the packet headers that `play` writes.
    const opus = new RTCRtpCodecParameters({
      mimeType: 'audio/opus',
      clockRate: 48_000,
      channels: 2,
      payloadType: 96,
    });
    // Without ICE servers, the bot offers only the addresses of its own machine.
    const pc = new RTCPeerConnection({ codecs: { audio: [opus] }, iceServers: [] });
    pc.onIceCandidate.subscribe(candidate => {
      if (candidate?.candidate) send(peerId, { candidate: candidate.toJSON() });
    });
    return { pc, track: new MediaStreamTrack({ kind: 'audio' }), early: [] };
  }

  // Nothing is awaited between the lookup and `set`, so two callers can't both create a link for
  // the same peer.
  function linkTo(peerId: string): Promise<Link> {
    const link = links.get(peerId) ?? makeLink(peerId);
    links.set(peerId, link);
    return link;
  }

  function disconnect(peerId: string) {
    const link = links.get(peerId);
    // Removed at once, so the next signal from this peer starts a new link while the old one
    // closes.
    links.delete(peerId);
    void link?.then(({ pc }) => pc.close());
  }

  async function offer(peerId: string) {
    const { MediaStream } = await library;
    const { pc, track } = await linkTo(peerId);
    // The track has to be added before the offer is created, or the offer wouldn't include the
    // audio.
    pc.addTrack(track, new MediaStream([track]));
    const description = await pc.createOffer();
    await pc.setLocalDescription(description);
    send(peerId, { description: { type: 'offer', sdp: description.sdp } });
  }

  async function answer(peerId: string, sdp: string) {
    let link = await linkTo(peerId);
    if (link.pc.signalingState !== 'stable') {
      // Both sides sent an offer at the same time. The offer from the lower connection id wins.
      if (ownId < peerId) return;
      disconnect(peerId);
      link = await linkTo(peerId);
    }
    const { pc, track } = link;
    await pc.setRemoteDescription({ type: 'offer', sdp });
    const { MediaStream } = await library;
    // A later offer on the same link finds the track already attached and must not add it again.
    if (pc.getSenders().every(sender => !sender.track)) pc.addTrack(track, new MediaStream([track]));
    const description = await pc.createAnswer();
    await pc.setLocalDescription(description);
    send(peerId, { description: { type: 'answer', sdp: description.sdp } });
    // Candidates can't be added before the remote description is set. `splice(0)` also empties the
    // list, so none is added twice.
    for (const candidate of link.early.splice(0)) await pc.addIceCandidate(candidate);
  }

  async function handleSignal(peerId: string, payload: SignalPayload): Promise<void> {
    if ('reset' in payload) {
      disconnect(peerId);
    } else if ('candidate' in payload) {
      // A candidate may come before the offer. This then creates the link, which keeps the
      // candidate until the answer is made.
      const { pc, early } = await linkTo(peerId);
      if (pc.remoteDescription) await pc.addIceCandidate(payload.candidate);
      else early.push(payload.candidate);
    } else if (payload.description.type === 'offer') {
      await answer(peerId, payload.description.sdp ?? '');
    } else if (payload.description.type === 'answer') {
      const { pc, early } = await linkTo(peerId);
      await pc.setRemoteDescription({ type: 'answer', sdp: payload.description.sdp ?? '' });
      for (const candidate of early.splice(0)) await pc.addIceCandidate(candidate);
    }
  }

  /** Timers can be late, so this sends all packets that are due, not just one. */
  async function play() {
    const { RtpHeader, RtpPacket } = await library;
    // At 70 ms, 3 packets are due. If 1 was sent, the loop below handles 2.
    const due = Math.floor((performance.now() - startedAt) / PACKET_MS);
    // More than a second behind, the count starts again from now, so peers don't get a burst of
    // old packets.
    if (due - sent > 50) {
      startedAt = performance.now();
      sent = 0;
      return;
    }
    for (; sent < due; sent += 1) {
      const now = playing();
      // `continue` still counts the slot, so silence isn't made up for when the music resumes.
      if (!now) continue;
      const packets = getTune(now.title);
      // The remainder repeats a tune that is shorter than its song. At 65,000 ms, a tune of 2,000
      // packets is at 3,250 % 2,000 = 1,250.
      const payload = packets[Math.floor(now.ms / PACKET_MS) % packets.length];
      if (!payload) continue;
      sequence += 1;
      // RTP has 16 bits for the sequence number and 32 for the timestamp, so both wrap around to
      // 0.
      const header = new RtpHeader({
        payloadType: 96,
        sequenceNumber: sequence % 65_536,
        timestamp: (sequence * SAMPLES_A_PACKET) % 2 ** 32,
      });
      for (const link of links.values()) {
        // Not awaited, so a link that is still being made doesn't hold up the others.
        void link.then(({ track }) => track.writeRtp(new RtpPacket(header, payload)));
      }
    }
  }
  // The timer must not keep the process running.
  const clock = setInterval(() => void play(), PACKET_MS).unref();

  const report = (failure: unknown) => console.warn('[music bot]', failure);
  return {
    connectTo: (peerIds: readonly string[]) => {
      // Each offer handles its own failure, so one peer that can't be reached doesn't affect the
      // rest.
      for (const peerId of peerIds) offer(peerId).catch(report);
    },
    handleSignal: (peerId: string, payload: SignalPayload) =>
      void handleSignal(peerId, payload).catch(report),
    disconnect,
    close() {
      clearInterval(clock);
      for (const peerId of [...links.keys()]) disconnect(peerId);
    },
  };
}
