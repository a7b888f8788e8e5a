import type { ReactNode } from 'react';
import type { People } from '#chat/people.ts';
import type { RoomMemories } from '#contract/places/rooms.ts';
import type { RoomTheme } from '#contract/places/servers.ts';
import type { LoungeSession } from '../session/loungeSession.ts';
import type { DenInRoom } from './denInRoom.ts';

export type LoungeProps = {
  /** The voice channel, or for a den its owner's user id. Another one needs a new `key`. */
  readonly channelId: string;
  readonly channelName: string;
  readonly roomTheme: RoomTheme;
  /** The signed-in user. */
  readonly userId: string;
  /** Everybody who may come in. */
  readonly usersById: People;
  readonly den?: DenInRoom;
  /** More controls in the header, and panels over the room. */
  readonly headerExtras?: ReactNode;
  readonly children?: ReactNode;
  /** The user wants to go, or the room is over. */
  onClose(): void;
  /** The room is over. Unless given, `onClose` is called then. */
  onOver?(): void;
  /** Leaves the voice channel, where there is more to ask first. */
  onRequestLeave?(): void;
  /** Add handlers to its connection here: nothing has come yet. */
  onSession?(session: LoungeSession): void;
  onMemories?(memories: RoomMemories): void;
};
