import type { SignalPayload } from '#contract/voice/calls.ts';
import type { TalkKind, TalkPeer, TalkState } from './talkState.ts';

/** The part of a store that a talk updates. */
export type TalkStore = {
  getState(): TalkState;
  setState(change: Partial<TalkState>): void;
  subscribe(listener: (now: TalkState, before: TalkState) => void): () => void;
};

/** Differences between direct calls and voice channels. */
export type TalkRules = {
  readonly talkKind: TalkKind;
  /** Prefix for every warning. */
  readonly tag: 'call' | 'voice';
  /** Rejects if the server doesn't receive the signal. */
  readonly sendSignal: (connectionId: string, payload: SignalPayload) => Promise<unknown>;
  readonly sendState: (muted: boolean, deafened: boolean, speaking: boolean) => Promise<unknown>;
  /**
   * Sends the stream ids of the camera and screen, or null for those that are off. Rejects if the user isn't allowed to
   * show them, or if the server doesn't receive it.
   */
  readonly sendVideoKinds: (cameraStreamId: string | null, screenStreamId: string | null) => Promise<unknown>;
  readonly sendSharing?: (sharing: boolean) => Promise<unknown>;
  /** Reports that the user is watching this person's screen. */
  readonly sendWatching?: (userId: string) => void;
  readonly notify: (text: string) => void;
  readonly noKeepAliveText: string;
  /** Above 1, a voice can be made louder than it arrives. */
  readonly maxVolume: 1 | 2;
  /** Returns how close this person's character is, 0 to 1. */
  readonly nearness?: (userId: string) => number;
  /** Returns true if this person's voice must not be heard here. Their shared screen still can be. */
  readonly isSilent?: (peer: TalkPeer) => boolean;
  /** Delay between the links to people who are already there, so that they don't all start at once. */
  readonly linkEveryMs: number;
  /** Someone who is back within this time makes no sound when leaving or joining. */
  readonly leaveSoundAfterMs: number;
  readonly onPeerAdded?: () => void;
  readonly onAlone?: () => void;
  /**
   * Called when a link can't be repaired, or when the last other person doesn't come back. If missing, links that can't be
   * repaired are replaced.
   */
  readonly onGiveUp?: () => void;
};
