import type { LinkHealth } from './linkHealth.ts';
import type { LinkStats, RtcSample } from './linkStats.ts';
import type { TrackKind } from './meshTypes.ts';

/** The connection to one peer. It is replaced when nothing else helps; what is carried over outlives it. */
export type PeerLink = Carried & {
  /** The peer's hub connection. */
  id: string;
  readonly pc: RTCPeerConnection;
  /** Fails when the connection is closed. */
  readonly closed: Promise<never>;
  readonly close: () => void;
  /** When both sides offer at once, the polite one takes its offer back. */
  polite: boolean;
  makingOffer: boolean;
  /** Runs while an offer waits for its answer. */
  answerTimer?: ReturnType<typeof setTimeout>;
  ignoreOffer: boolean;
  /** Candidates that came before the description they belong to. */
  readonly pending: RTCIceCandidateInit[];
  readonly senders: Map<TrackKind, RTCRtpSender>;
  /** As last reported. */
  bars: number;
  sample: { readonly read: RtcSample; readonly at: number } | null;
  stats: LinkStats | null;
};

export type Carried = {
  health: LinkHealth;
  /** Only ways through a relay. */
  readonly relay: boolean;
  readonly log: string[];
};
