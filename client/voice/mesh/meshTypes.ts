import type { SignalPayload } from '#contract/voice/calls.ts';
import type { LinkState } from '../linkStates.ts';
import type { LinkStats } from './linkStats.ts';

/** Local tracks that are sent to every peer. */
export type TrackKind = 'mic' | 'camera' | 'screen' | 'screenAudio';

/** Connects this page to every peer in a talk, and repairs broken links. Knows nothing about the hub or users. */
export type PeerMesh = {
  /** Call this first. Until then, no links are created and no signals handled. */
  open(): void;
  /** Closes every link and forgets the local tracks. */
  close(): void;
  readonly size: number;
  has(peerId: string): boolean;
  add(peerId: string): void;
  remove(peerId: string): void;
  signal(peerId: string, payload: SignalPayload): Promise<void>;
  /** Sends a track to everyone, in place of the last one of its kind. Pass null to stop sending. */
  setTrack(kind: TrackKind, track: MediaStreamTrack | null, stream?: MediaStream): void;
  /** Applies the quality settings to everything that is being sent. */
  retune(): void;
  /** Call this when the device may have been asleep. Repairs broken links right away. */
  wake(): void;
  /** Uses the first link if no peer is given. Returns null until there are any measurements. */
  stats(peerId?: string): LinkStats | null;
  diagnostics(): string;
  /**
   * Moves a link to the peer's new connection id. Returns false if there is no such link, or if there
   * already is one under the new id.
   */
  rename(oldId: string, newId: string): boolean;
  /** Call this when this page's own connection id has changed. The ids decide which side of a link is polite. */
  refreshRoles(): void;
};

export type PeerMeshOptions = {
  /** Prefix for every warning. */
  readonly tag: string;
  /** Returns this page's hub connection id, or an empty string if there is none. */
  readonly myId: () => string;
  readonly send: (peerId: string, payload: SignalPayload) => void;
  readonly tune?: (kind: TrackKind, sender: RTCRtpSender, peerCount: number) => void;
  /** Returns true for a peer that repairs its link itself. */
  readonly passive?: (peerId: string) => boolean;
  readonly onLink: (peerId: string, state: LinkState, bars: number) => void;
  /** Called when every repair has failed. */
  readonly onGiveUp: (peerId: string) => void;
  /** Called when the link was replaced. Its streams arrive again. */
  readonly onRebuilt?: (peerId: string) => void;
  readonly onTrack: (peerId: string, track: MediaStreamTrack, stream: MediaStream) => void;
};
