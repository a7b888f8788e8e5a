import { ignoreFailure } from '#core/async.ts';
import { getConnectionConfig, getIceServers } from './iceServers.ts';
import { createLinkHealth, type LinkHealth } from './linkHealth.ts';
import { deriveLinkStats, formatStats, type LinkStats, parseRtcStats, type RtcSample } from './linkStats.ts';
import type { TrackKind } from './meshTypes.ts';

/** The connection to one peer. If other repairs fail, it is replaced, and only `Carried` is kept. */
export type PeerLink = Carried & {
  /** The peer's hub connection id. */
  id: string;
  readonly pc: RTCPeerConnection;
  /** Rejects when the connection is closed. */
  readonly closed: Promise<never>;
  readonly close: () => void;
  /** If both sides send an offer at the same time, the polite one discards its own. */
  polite: boolean;
  makingOffer: boolean;
  /** Timer that sends the offer again if it isn't answered. */
  answerTimer?: ReturnType<typeof setTimeout>;
  ignoreOffer: boolean;
  /** ICE candidates that arrived before the peer's description. */
  readonly pending: RTCIceCandidateInit[];
  readonly senders: Map<TrackKind, RTCRtpSender>;
  /** Last reported signal bars, or -1 before the first report. */
  bars: number;
  sample: { readonly read: RtcSample; readonly at: number } | null;
  stats: LinkStats | null;
};

export type Carried = {
  health: LinkHealth;
  /** True if the link may only connect through a relay. */
  readonly relay: boolean;
  readonly log: string[];
};

export function createPeerLink(id: string, polite: boolean, carried: Partial<Carried>): PeerLink {
  const { relay = false, health = createLinkHealth(performance.now()), log = [] } = carried;
  const pc = new RTCPeerConnection(getConnectionConfig(getIceServers(), relay));
  let fail: (reason: Error) => void = () => undefined;
  const closed = new Promise<never>((_, reject) => {
    fail = reject;
  });
  void ignoreFailure(closed, 'only code that is waiting needs to know');
  return {
    id,
    pc,
    closed,
    close() {
      pc.close();
      fail(new Error('The connection was closed.'));
    },
    polite,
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
}

const LOG_LINES = 80;

export function addToLog({ log }: PeerLink, text: string): void {
  log.push(`${new Date().toISOString().slice(11, 23)} ${text}`);
  if (log.length > LOG_LINES) log.shift();
}

/** Updates the link's statistics from the browser's report. Returns what its health depends on. */
export function updateStats(link: PeerLink, report: RTCStatsReport) {
  const now = performance.now();
  const read = parseRtcStats(report);
  const { sample: last, health } = link;
  const stats = deriveLinkStats(last?.read ?? null, read, {
    state: health.state,
    seconds: last ? (now - last.at) / 1_000 : 0,
  });
  link.stats = stats;
  link.sample = { read, at: now };
  addToLog(link, formatStats(read, stats));
  return { packets: read.packets, loss: stats.loss };
}
