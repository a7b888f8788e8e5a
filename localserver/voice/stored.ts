import type { MusicTrack } from '#contract/voice/music.ts';
import type { StoredConversation } from '../messages/stored.ts';

/**
 * A call between the two people of a conversation. It rings until it is answered, and lasts while at
 * least one of them is there.
 */
export type StoredCall = {
  readonly conversation: StoredConversation;
  readonly callerId: string;
  readonly callerConnectionId: string;
  /** The connection that answered the call. The callee can join from this one or another one. */
  answererConnectionId: string | null;
  readonly video: boolean;
  answeredAt: number | null;
  /** Start of the time with fewer than two people in the call. The call's duration ends here unless both return. */
  aloneSince: number | null;
  /** Everyone who has been in the call. */
  readonly joinedBy: Set<string>;
};

export type StoredMusic = {
  current: MusicTrack | null;
  queue: readonly MusicTrack[];
  /** Time left in the current track, counted from `countedAt`. It doesn't run while paused. */
  leftMs: number;
  countedAt: number;
  paused: boolean;
};
