import type { MusicTrack } from '#contract/voice/music.ts';
import type { StoredConversation } from '../messages/stored.ts';

/** A call of the two people of a conversation: it rings until it is answered, and lasts while one of them is there. */
export type StoredCall = {
  readonly conversation: StoredConversation;
  readonly callerId: string;
  /** Where the caller waits. */
  readonly callerConnectionId: string;
  /** Where it was answered. The callee may join from there, or from another one. */
  answererConnectionId: string | null;
  readonly video: boolean;
  answeredAt: number | null;
  /** Since when not both of them are in it. Its length ends there, unless the other one comes back. */
  aloneSince: number | null;
  /** Who has been in it. */
  readonly joinedBy: Set<string>;
};

/** The music bot in one voice channel. It keeps time. */
export type StoredMusic = {
  current: MusicTrack | null;
  queue: readonly MusicTrack[];
  /** How much of the current track is left, counted from `countedAt`; paused tracks do not count down. */
  leftMs: number;
  countedAt: number;
  paused: boolean;
};
