import type { ReactNode } from 'react';
import type { People } from '#chat/people.ts';
import type { RoomMemories } from '#contract/places/rooms.ts';
import type { RoomTheme } from '#contract/places/servers.ts';
import type { LoungeSession } from '../session/loungeSession.ts';
import type { DenInRoom } from './denInRoom.ts';

export type LoungeProps = {
  /** The ID of the voice channel or, for a den, of its owner. Use a new `key` for another room. */
  readonly channelId: string;
  readonly channelName: string;
  readonly roomTheme: RoomTheme;
  /** The signed-in user. */
  readonly userId: string;
  /** Everyone who may enter. */
  readonly usersById: People;
  readonly den?: DenInRoom;
  /** Additional controls in the header. `children` are panels above the room. */
  readonly headerExtras?: ReactNode;
  readonly children?: ReactNode;
  /** Called when the user wants to leave the room. */
  onClose(): void;
  /** Called when the server has closed the room, or the user has left its voice channel. Defaults to `onClose`. */
  onOver?(): void;
  /**
   * Leaves the voice channel. Pass this to ask the user for confirmation first. By default, the user leaves immediately.
   */
  onRequestLeave?(): void;
  /** Called before the room connects, to subscribe to its events. */
  onSession?(session: LoungeSession): void;
  onMemories?(memories: RoomMemories): void;
};
