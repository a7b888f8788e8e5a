import type { SignalPayload } from '#contract/voice/calls.ts';
import type { LinkState } from '../linkStates.ts';
import type { LinkStats } from './linkStats.ts';

/** The local tracks that go to every peer. */
export type TrackKind = 'mic' | 'camera' | 'screen' | 'screenAudio';

/** Connects this page to every peer of one talk, and repairs links that fail. It knows nothing of the hub or of users. */
export type PeerMesh = {
  /** Until then nothing creates links or handles signals. */
  open(): void;
  /** Drops every link and forgets the local tracks. */
  close(): void;
  readonly isOpen: boolean;
  /** The number of links. */
  readonly size: number;
  has(peerId: string): boolean;
  add(peerId: string): void;
  remove(peerId: string): void;
  signal(peerId: string, payload: SignalPayload): Promise<void>;
  /** Sends a track to everybody, in place of the last one of its kind; null stops sending. */
  setTrack(kind: TrackKind, track: MediaStreamTrack | null, stream?: MediaStream): void;
  /** Applies the quality settings anew to whatever is sent. */
  retune(): void;
  /** The device may have slept: repairs at once what broke meanwhile. */
  wake(): void;
  /** Of the first link when no peer is given; null until there are any. */
  stats(peerId?: string): LinkStats | null;
  diagnostics(): string;
  /** The peer goes on under another connection id. False when that cannot be. */
  rename(oldId: string, newId: string): boolean;
  /** This page's own connection id has changed. */
  refreshRoles(): void;
};

export type PeerMeshOptions = {
  /** In front of every warning. */
  readonly tag: string;
  /** This page's hub connection id; empty while there is none. */
  readonly myId: () => string;
  readonly send: (peerId: string, payload: SignalPayload) => void;
  readonly tune?: (kind: TrackKind, sender: RTCRtpSender, peerCount: number) => void;
  /** A passive peer repairs its link itself. */
  readonly passive?: (peerId: string) => boolean;
  readonly onLink: (peerId: string, state: LinkState, bars: number) => void;
  /** Every repair has failed. */
  readonly onGiveUp: (peerId: string) => void;
  /** The link was replaced: its streams come anew. */
  readonly onRebuilt?: (peerId: string) => void;
  readonly onTrack: (peerId: string, track: MediaStreamTrack, stream: MediaStream) => void;
};
