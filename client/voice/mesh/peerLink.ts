import type { LinkHealth } from './linkHealth.ts';
import type { LinkStats, RtcSample } from './linkStats.ts';
import type { TrackKind } from './meshTypes.ts';

/** The connection to one peer. It is replaced if nothing else helps, and only `Carried` is kept. */
export type PeerLink = Carried & {
  /** The peer's hub connection id. */
  id: string;
  readonly pc: RTCPeerConnection;
  /** Rejects when the connection is closed. */
  readonly closed: Promise<never>;
  readonly close: () => void;
  /** If both sides send an offer at the same time, the polite one takes its offer back. */
  polite: boolean;
  makingOffer: boolean;
  /** Runs while an offer is waiting for its answer. */
  answerTimer?: ReturnType<typeof setTimeout>;
  ignoreOffer: boolean;
  /** Candidates that arrived before their description. */
  readonly pending: RTCIceCandidateInit[];
  readonly senders: Map<TrackKind, RTCRtpSender>;
  /** Last reported value. */
  bars: number;
  sample: { readonly read: RtcSample; readonly at: number } | null;
  stats: LinkStats | null;
};

export type Carried = {
  health: LinkHealth;
  /** Only connects through a relay. */
  readonly relay: boolean;
  readonly log: string[];
};
