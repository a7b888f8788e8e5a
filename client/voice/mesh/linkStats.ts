import type { LinkState } from '../linkStates.ts';

/** Quality of a link to a peer since the last measurement. */
export type LinkStats = {
  readonly state: LinkState;
  readonly rttMs: number | null;
  readonly jitterMs: number | null;
  readonly jitterBufferMs: number | null;
  readonly route: 'relay' | 'direct' | 'unknown';
  /** Protocol on this side, such as `udp`. */
  readonly protocol: string | null;
  /** Ratio of lost packets, 0 to 1. */
  readonly loss: number;
  /** Ratio of audio samples that the browser concealed because packets were lost, 0 to 1. */
  readonly concealment: number;
  readonly kbpsIn: number;
  readonly kbpsOut: number;
};

/** One measurement of a connection. Its counters are totals since the connection started. */
export type RtcSample = Pick<LinkStats, 'rttMs' | 'jitterMs' | 'jitterBufferMs' | 'route' | 'protocol'> & {
  /** Number of voice packets received. Null without incoming audio. */
  readonly packets: number | null;
  readonly lost: number;
  readonly concealed: number;
  readonly samples: number;
  readonly audioLevel: number | null;
  /** Audio and video together. */
  readonly bytesIn: number;
  readonly bytesOut: number;
};

/** An entry in the browser's report. Its fields depend on its type and on the browser. */
type Entry = Readonly<Record<string, unknown>>;

const getNumber = (entry: Entry | undefined, field: string): number | null => {
  const value = entry?.[field];
  return typeof value === 'number' ? value : null;
};
const count = (entry: Entry | undefined, field: string): number => getNumber(entry, field) ?? 0;
const toMs = (seconds: number | null): number | null => (seconds === null ? null : seconds * 1_000);
const total = (entries: readonly Entry[], field: string) =>
  entries.reduce((sum, entry) => sum + count(entry, field), 0);

/** Returns the peer's voice, which is the audio that was negotiated first. */
function findVoice(incoming: readonly Entry[]): Entry | undefined {
  const mid = (entry: Entry) => Number(entry.mid ?? Number.NaN);
  const audio = incoming.filter(({ kind }) => kind === 'audio');
  return audio.reduce<Entry | undefined>(
    (first, entry) => (first === undefined || mid(entry) < mid(first) ? entry : first),
    undefined,
  );
}

export function parseRtcStats(report: { forEach(callback: (entry: Entry) => void): void }): RtcSample {
  const byId = new Map<unknown, Entry>();
  report.forEach(entry => {
    byId.set(entry.id, entry);
  });
  const entries = [...byId.values()];
  const ofType = (type: string) => entries.filter(entry => entry.type === type);

  const incoming = ofType('inbound-rtp');
  const voice = findVoice(incoming);
  const emitted = count(voice, 'jitterBufferEmittedCount');
  const selected = ofType('transport').find(entry => entry.selectedCandidatePairId)?.selectedCandidatePairId;
  const pair =
    byId.get(selected) ??
    ofType('candidate-pair').findLast(
      entry => entry.state === 'succeeded' && (entry.nominated || entry.selected),
    );
  const local = byId.get(pair?.localCandidateId);
  const remote = byId.get(pair?.remoteCandidateId);
  const isRelayed = local?.candidateType === 'relay' || remote?.candidateType === 'relay';

  return {
    packets: voice ? count(voice, 'packetsReceived') : null,
    lost: count(voice, 'packetsLost'),
    jitterMs: toMs(getNumber(voice, 'jitter')),
    concealed: count(voice, 'concealedSamples') - count(voice, 'silentConcealedSamples'),
    samples: count(voice, 'totalSamplesReceived'),
    jitterBufferMs: emitted > 0 ? (count(voice, 'jitterBufferDelay') / emitted) * 1_000 : null,
    audioLevel: getNumber(voice, 'audioLevel'),
    rttMs: toMs(getNumber(pair, 'currentRoundTripTime')),
    route: !local ? 'unknown' : isRelayed ? 'relay' : 'direct',
    protocol: String(local?.relayProtocol || local?.protocol || '') || null,
    bytesIn: total(incoming, 'bytesReceived'),
    bytesOut: total(ofType('outbound-rtp'), 'bytesSent'),
  };
}

/**
 * Compares two measurements. Without an earlier one, losses count from the start of the connection, and the bitrates are 0.
 */
export function deriveLinkStats(
  before: RtcSample | null,
  now: RtcSample,
  { state, seconds }: { readonly state: LinkState; readonly seconds: number },
): LinkStats {
  const received = (now.packets ?? 0) - (before?.packets ?? 0);
  const lost = now.lost - (before?.lost ?? 0);
  const samples = now.samples - (before?.samples ?? 0);
  const concealed = now.concealed - (before?.concealed ?? 0);
  const kbps = (bytes: number, bytesBefore = bytes) =>
    seconds > 0 ? Math.max(0, Math.round(((bytes - bytesBefore) * 8) / seconds / 1_000)) : 0;
  const { rttMs, jitterMs, jitterBufferMs, route, protocol } = now;
  return {
    state,
    rttMs,
    jitterMs,
    jitterBufferMs,
    route,
    protocol,
    loss: received + lost > 0 ? Math.max(0, lost) / (received + lost) : 0,
    concealment: samples > 0 ? Math.max(0, concealed) / samples : 0,
    kbpsIn: kbps(now.bytesIn, before?.bytesIn),
    kbpsOut: kbps(now.bytesOut, before?.bytesOut),
  };
}

/** Returns the number of signal bars, 0 to 4. */
export function getSignalBars(state: LinkState, stats: Pick<LinkStats, 'rttMs' | 'loss'> | null): number {
  if (state === 'failed') return 0;
  if (state === 'reconnecting' || state === 'connecting') return 1;
  if (state === 'poor') return 2;
  return (stats?.rttMs ?? 0) > 150 || (stats?.loss ?? 0) > 0.02 ? 3 : 4;
}

/** Formats a measurement as a line for the link's log. */
export function formatStats(sample: RtcSample, stats: LinkStats): string {
  const percent = (fraction: number) => `${(fraction * 100).toFixed(1)}%`;
  const figure = (value: number | null, digits = 0) => value?.toFixed(digits) ?? '-';
  return [
    `rx=${sample.packets ?? '-'}`,
    `lost=${sample.lost}`,
    `loss=${percent(stats.loss)}`,
    `conceal=${percent(stats.concealment)}`,
    `jitter=${figure(sample.jitterMs)}ms`,
    `buffer=${figure(sample.jitterBufferMs)}ms`,
    `level=${figure(sample.audioLevel, 3)}`,
    `rtt=${figure(sample.rttMs)}ms`,
    `${sample.route}/${sample.protocol ?? '-'}`,
    `in=${stats.kbpsIn}k`,
    `out=${stats.kbpsOut}k`,
  ].join(' ');
}
