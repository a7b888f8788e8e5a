import type { PublicUser } from '#contract/people/session.ts';
import type { ActiveCall } from '#contract/voice/calls.ts';
import type { Point, Size } from '#ui/layers/placement.ts';
import type { TalkActions, TalkState } from '../talk/talkState.ts';
import type { Notice } from './shortNotice.ts';

export type SmallRect = Point & Partial<Size>;

export type CallState = TalkState & {
  readonly status: 'idle' | 'outgoing' | 'incoming' | 'active';
  readonly conversationId: string | null;
  /** The user's call on another device. Shown while there is no call on this one. */
  readonly elsewhere: ActiveCall | null;
  readonly other: PublicUser | null;
  /** True if it was started as a video call. */
  readonly video: boolean;
  /** Layout of the call screen: next to the conversation, shrunk to a small window, or inside the conversation view. */
  readonly showChat: boolean;
  readonly minimized: boolean;
  readonly docked: boolean;
  readonly dockSlot: HTMLElement | null;
  /** Where the user has put the small window, and its size if they have changed that. Null while it is in the sidebar. */
  readonly smallRect: SmallRect | null;
  /** True once someone has been in this call with the user. */
  readonly peerSeen: boolean;
  /** True if the other person has joined and then left. */
  readonly otherLeft: boolean;
  /** Why the call ended, or what is wrong with a device. Cleared after a few seconds. */
  readonly endNotice: Notice | null;
};

export type CallActions = TalkActions & {
  /** Subscribes to the hub. The workspace calls this once. */
  start(): () => void;
  startCall(conversationId: string, other: PublicUser, video: boolean): Promise<void>;
  /** By default, turns the camera on if the other person started a video call. */
  acceptIncoming(withCamera?: boolean): Promise<void>;
  declineIncoming(): Promise<void>;
  cancelOutgoing(): Promise<void>;
  endCall(): Promise<void>;
  /** Moves the user's call from another device to this one. */
  transferHere(): Promise<void>;
  refreshElsewhere(): Promise<void>;
  toggleChat(): void;
  minimize(): void;
  setDocked(docked: boolean): void;
  setDockSlot(slot: HTMLElement | null): void;
  moveSmall(to: SmallRect | null): void;
};
