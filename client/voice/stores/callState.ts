import type { PublicUser } from '#contract/people/session.ts';
import type { ActiveCall } from '#contract/voice/calls.ts';
import type { Point, Size } from '#ui/layers/placement.ts';
import type { TalkActions, TalkState } from '../talk/talkState.ts';

type SmallRect = Point & Partial<Size>;

export type CallState = TalkState & {
  readonly status: 'idle' | 'outgoing' | 'incoming' | 'active';
  readonly conversationId: string | null;
  /**
   * A call that the user can join from here: one on another of their devices, or one that they have left while the other
   * person stayed. Shown while there is no call on this device.
   */
  readonly elsewhere: ActiveCall | null;
  readonly other: PublicUser | null;
  /** True if the call was started as a video call. */
  readonly video: boolean;
  /**
   * Layout of the call screen: next to the conversation (`showChat`), shrunk to a small window (`minimized`), or inside the
   * conversation view (`docked`, in `dockSlot`).
   */
  readonly showChat: boolean;
  readonly minimized: boolean;
  readonly docked: boolean;
  readonly dockSlot: HTMLElement | null;
  /** Where the user has put the small window, and its size if they have changed that. Null while it is in the sidebar. */
  readonly smallRect: SmallRect | null;
  /** True once the other person has been in this call. */
  readonly peerSeen: boolean;
  /** True if the other person has joined and then left. */
  readonly otherLeft: boolean;
  /** Notice about the call, such as why it ended. Cleared after a few seconds. */
  readonly endNotice: string | null;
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
  /** Joins the call in `elsewhere`, and moves it here if it's on another device. */
  transferHere(): Promise<void>;
  refreshElsewhere(): Promise<void>;
  toggleChat(): void;
  minimize(): void;
  setDocked(docked: boolean): void;
  setDockSlot(slot: HTMLElement | null): void;
  moveSmall(to: SmallRect | null): void;
};
