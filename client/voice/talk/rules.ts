import type { SignalPayload } from '#contract/voice/calls.ts';
import type { CallSession } from '../callFocus.ts';
import type { OwnSound, TalkPeer, TalkState } from './talkState.ts';

/** The part of a store that a talk keeps up to date. */
export type TalkStore = {
  getState(): TalkState;
  /** Only `ownSound` changes whether the user is muted or deafened. */
  setState(change: Partial<Omit<TalkState, keyof OwnSound>>): void;
  subscribe(hear: (now: TalkState, before: TalkState) => void): () => void;
};

/** Where direct calls and voice channels differ. */
export type TalkRules = {
  readonly session: CallSession;
  /** In front of every warning. */
  readonly tag: 'call' | 'voice';
  /** Rejects when the server does not get it. */
  readonly sendSignal: (connectionId: string, payload: SignalPayload) => Promise<unknown>;
  readonly tellState: (muted: boolean, deafened: boolean, speaking: boolean) => Promise<unknown>;
  /** The stream ids of what is on. Rejects when the user may not show it, or the server does not get it. */
  readonly tellKinds: (cameraStreamId: string | null, screenStreamId: string | null) => Promise<unknown>;
  readonly tellSharing?: (sharing: boolean) => Promise<unknown>;
  /** The user watches the screen that this person shares. */
  readonly tellWatching?: (userId: string) => void;
  /** A short text for the user. */
  readonly notify: (text: string) => void;
  /** Called when no microphone is left: the buttons must show that nobody hears the user. */
  readonly onMicrophoneLost: () => void;
  readonly noKeepAliveText: string;
  /** Above 1, a voice can be made louder than it comes. */
  readonly maxVolume: 1 | 2;
  /** How near the user's figure is, 0 to 1. */
  readonly nearness?: (userId: string) => number;
  /** This person's voice is not to be heard here, whatever arrives. Their shared screen is. */
  readonly isSilent?: (peer: TalkPeer) => boolean;
  /** Between the links to those who were here before, so that their offers don't come all at once. */
  readonly linkEveryMs: number;
  /** A person who is back within this time makes no sound of leaving or joining. */
  readonly leaveSoundAfterMs: number;
  readonly onPeerAdded?: () => void;
  readonly onAlone?: () => void;
  /** A link cannot be repaired. Without this, it is replaced by a new one. */
  readonly onGiveUp?: () => void;
};
