import type { PublicUser } from '#contract/people/session.ts';
import type { ActiveCall } from '#contract/voice/calls.ts';
import type { TalkActions, TalkState } from '../talk/talkState.ts';
import type { Notice } from './shortNotice.ts';

export type CallState = TalkState & {
  readonly status: 'idle' | 'outgoing' | 'incoming' | 'active';
  readonly conversationId: string | null;
  /** The user's call on another of their devices; shown while there is none here. */
  readonly elsewhere: ActiveCall | null;
  readonly other: PublicUser | null;
  /** It was started as a video call. */
  readonly video: boolean;
  /** The call screen: the conversation beside it, shrunk to its small window, inside the conversation view. */
  readonly showChat: boolean;
  readonly minimized: boolean;
  readonly docked: boolean;
  readonly dockSlot: HTMLElement | null;
  /** Somebody has been in this call with the user. */
  readonly peerSeen: boolean;
  /** The other one has been in the call, and has left. */
  readonly otherLeft: boolean;
  /** Why the call ended, or what is wrong with a device. Cleared after a while. */
  readonly endNotice: Notice | null;
};

export type CallActions = TalkActions & {
  /** Hears the hub. The workspace calls it once. */
  start(): () => void;
  startCall(conversationId: string, other: PublicUser, video: boolean): Promise<void>;
  /** With the camera on, unless told otherwise, when it was started as a video call. */
  acceptIncoming(withCamera?: boolean): Promise<void>;
  declineIncoming(): Promise<void>;
  cancelOutgoing(): Promise<void>;
  endCall(): Promise<void>;
  /** Goes on here with the call that runs on another device. */
  transferHere(): Promise<void>;
  refreshElsewhere(): Promise<void>;
  toggleChat(): void;
  toggleMinimize(): void;
  setDocked(docked: boolean): void;
  setDockSlot(slot: HTMLElement | null): void;
};
